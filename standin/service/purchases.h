#pragma once
#include "engine/callback.h"

// What is sold for money. A dialog box takes the place of the platform's own window: it says what would be paid, and
// nobody pays. `then` hears whether the player has said yes. Journeys tell themselves how a purchase ends.
void ask_to_pay(int item, Callback<void(bool isPaid)> then = {});
