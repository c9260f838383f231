#pragma once

// What a player is rewarded for: the battle pass, quests, daily logins. And the messages that tell him.

namespace Progress {
void load();
}
