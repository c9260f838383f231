#pragma once
#include <optional>

// Sounds by id, and a pair of switches for each of their categories.

namespace SoundCategoryId {
// clang-format off
enum {
    SHOUT, DISMEMBER, FIGHT_ALERT, FREEZE, GAME_OVER, GRADING, GRIP, HIT, IMPACT, JOINT, MENU, NONE, PAIN, READY,
    SELECT_PLAYER, SPLASH, SWOOSH, NUM_SOUND_CATEGORIES
};
// clang-format on
}
struct SoundCategory {
    int enabled = 1;
    int default_ = 0; // 1 plays only the game's own sounds, not a player's
};
SoundCategory get_sound_category(int category);
void set_sound_category(int category, int enabled, int default_);

namespace SoundId {
// clang-format off
enum {
    SND_PAIN1, SND_PAIN2, SND_PAIN3, SND_PAIN4, SND_PAIN5, SND_PAIN6, SND_PAIN7, SND_PAIN8, SND_HIT_HEAD1,
    SND_HIT_HEAD2, SND_HIT_HEAD3, SND_HIT1, SND_HIT2, SND_HIT3, SND_HIT4, SND_HIT5, SND_IMPACT_HARD1, SND_IMPACT_HARD2,
    SND_IMPACT_SOFT1, SND_IMPACT_SOFT2, SND_IMPACT_MINI1, SND_IMPACT_MINI2, SND_DISMEMBER1, SND_DISMEMBER2,
    SND_DISMEMBER3, SND_DISMEMBER4, SND_DISMEMBER5, SND_SWOOSH_HAND, SND_SWOOSH_FEET, SND_SWOOSH_BODY, SND_FOOT_STEP,
    SND_MENU_CLICK, SND_SELECT_PLAYER, SND_JOINT_HOLD, SND_JOINT_OVER, SND_JOINT_CHANGE, SND_FIGHT_ALERT, SND_WIN,
    SND_DQ, SND_DRAW, SND_SPLASH0, SND_SPLASH1, SND_SPLASH2, SND_SPLASH3, SND_SPLASH4, SND_SPLASH5, SND_SPLASH6,
    SND_SPLASH7, SND_SPLASH8, SND_SLOWDOWN, SND_GRADING, SND_READY, SND_KIAI, SND_SHOUT, SND_FREEZE_ENTER,
    SND_FREEZE_EXIT, SND_GRIP, SND_NECK_FRACTURE, SND_TRIGGER, SND_TRIGGER1, SND_TRIGGER2, SND_TRIGGER3, SND_TRIGGER4,
    SND_TRIGGER5, SND_TRIGGER6, SND_TRIGGER7, SND_DECAP, SND_MESSAGE
};
// clang-format on
static_assert(SND_HIT1 == 11 && SND_MENU_CLICK == 31 && SND_SPLASH0 == 40 && SND_GRADING == 50 && SND_MESSAGE == 67);
}
void play_sound(int sound, std::optional<double> volume = {}); // 0 to 100, in place of the player's own

int get_volume();
void set_volume(int volume);
void disable_sound();
void enable_sound();
