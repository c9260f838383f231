#include "engine/keyboard.h"
#include "standin/fight/course.h"

bool match::keyAction(int code) {
    const bool shift = get_shift_key_state() > 0;
    switch (code) {
    case ' ':
        world.replay_mode ? start() : step(shift);
        return true;
    case 'e':
        playback::edit();
        return true;
    case 'r':
        playback::rewind();
        return true;
    case 'p':
        pause(shift);
        return true;
    }
    return false;
}
