#pragma once

// A purchase through the platform's own store, which sells everything and takes no money. On mobile builds the client
// begins it, on a Steam build the console's "steam purchase". Until it is completed it counts as cancelled.
void begin_purchase();
void purchase_on_platform(); // completes it
