#include "standin/picture/camera.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/options.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "standin/journal.h"
#include "standin/picture/scene.h"
#include "standin/window.h"
#include <algorithm>
#include <numbers>
#include <utility>

using namespace space;

namespace {

constexpr double degree = std::numbers::pi / 180;
constexpr double steepest = 85 * degree;
constexpr int both = -1;

// A view as a hand moves it: at what, from which side, how high and how far. Side 0 is +x, a quarter turn on is +y.
struct Aim {
    Vector3Base target;
    double side = 0, rise = 0, distance = 1;
};

int mode = CAMERA_MODE::DEFAULT;
int followed = both;                 // a fighter that the default camera was turned to
Aim framed = {{}, 0, 8 * degree, 3}; // the fight, glided after
int seenGame = -1;                   // the first look at a game is a jump
int lastPlayer = 0, lastJoint = 0;   // that were selected
Aim byHand;                          // what was changed of that
Aim leaving;                         // the view that the camera glides away from
double gliding = 0, glideTime = 1;   // seconds left, and of how many
bool placed = false;                 // by the client, in this frame
bool keyframed = false;              // by the replay
bool standing = false;               // placed for good: the fight isn't followed
double seen = 0, passed = 0;         // the clock at the last aim, and the time since the one before

bool isFree() { return mode == CAMERA_MODE::FREE || mode == CAMERA_MODE::FREE_ORBITAL; }

// Turned by less than half a turn, either way.
double shortest(double angle) { return std::remainder(angle, 2 * std::numbers::pi); }

Camera lookFrom(const Aim& aim) {
    const double flat = std::cos(aim.rise) * aim.distance;
    const Vector3Base away = {flat * std::cos(aim.side), flat * std::sin(aim.side), std::sin(aim.rise) * aim.distance};
    return {aim.target + away, aim.target, camera::view.fov};
}
Aim aimOf(const Camera& view) {
    const Vector3Base away = view.pos - view.lookat;
    const double distance = std::max(length(away), 1e-6);
    return {view.lookat, std::atan2(away.y, away.x), std::asin(std::clamp(away.z / distance, -1.0, 1.0)), distance};
}

Aim base() { return isFree() || standing ? Aim{} : framed; }
Aim wanted() {
    const Aim from = base();
    Aim aim = {from.target + byHand.target, from.side + byHand.side, from.rise + byHand.rise,
               from.distance * byHand.distance};
    if (isFree() || standing) return aim;
    const double lowest = std::asin(std::clamp((0.1 - aim.target.z) / aim.distance, -1.0, 1.0)); // just above the floor
    aim.rise = std::max(aim.rise, lowest);
    return aim;
}
// Makes a view the one that the camera wants, in whatever mode it is.
void adopt(const Aim& aim) {
    const Aim from = base();
    byHand = {aim.target - from.target, aim.side - from.side, aim.rise - from.rise, aim.distance / from.distance};
    gliding = 0;
}
// A mode's own look, to which the view glides.
void startMode(int newMode, double seconds) {
    mode = newMode;
    followed = both;
    standing = false;
    byHand = {};
    leaving = aimOf(camera::view);
    gliding = glideTime = std::max(seconds, 0.0);
}

// Ends where it is going to, as a camera at rest must stand quite still.
double toward(double from, double to, double share) {
    const double next = from + (to - from) * share;
    return std::abs(to - next) < 1e-3 ? to : next;
}

// How far from its target the camera must be so that these fighters are in the picture from head to foot, below what
// the game writes over it. What was torn off may lie anywhere.
double reach(const Aim& aim, int first, int last) {
    constexpr double around = 0.2;
    constexpr double belowTop = 0.8, aboveBottom = 0.85, beside = 0.85; // of half the picture
    const camera::Axes axes = camera::axes(lookFrom(aim));
    const double high = std::tan(camera::view.fov / 2 * degree), wide = high * window.width / window.height;
    double away = 0;
    for (int i = first; i < last; ++i)
        for (const Body& body : fighters::all[i].bodies) {
            const Vector3Base from = body.pos - aim.target;
            if (length(body.pos - fighters::all[i].bodies[BODYPARTS::STOMACH].pos) > 1.5) continue;
            const double right = std::abs(dot(from, axes.right)), up = dot(from, axes.up);
            const double needed =
                std::max((right + around) / (wide * beside),
                         up > 0 ? (up + around) / (high * belowTop) : (around - up) / (high * aboveBottom));
            away = std::max(away, needed - dot(from, axes.forward));
        }
    return away;
}

// The one fighter that is looked at, or both.
int chosen() {
    if (mode == CAMERA_MODE::TORI) return 0;
    if (mode == CAMERA_MODE::UKE) return 1;
    return followed == both && !get_option("uke") ? 0 : followed; // who is hidden needs no room
}

// What the player wants to be followed is followed while it moves: if the view went there as he plans, the joints would
// leave his pointer.
enum Focus { FIGHT, FIGHTER, JOINT };
int focus() {
    const WorldState& world = match::world;
    if (world.selected_player >= 0) lastPlayer = world.selected_player;
    if (is_game_frozen() && world.selected_joint >= 0) lastJoint = world.selected_joint;
    return mode == CAMERA_MODE::DEFAULT && followed == both ? get_option("camerafocus") : int(FIGHT);
}

// Both fighters from the side that is nearer to where the camera is, or one of them alone.
Aim frameFight() {
    const int wanted = focus(), focused = is_game_frozen() ? int(FIGHT) : wanted,
              alone = focused ? lastPlayer : chosen();
    if (wanted && !focused && seenGame == match::games) return framed;
    const int count = static_cast<int>(fighters::all.size());
    const int first = alone < count ? std::max(alone, 0) : 0, last = alone < 0 ? count : std::min(first + 1, count);
    Aim aim = framed;
    if (first >= last) return aim;
    const auto middle = [](int player) { return fighters::all[player].bodies[BODYPARTS::STOMACH].pos; };
    aim.target = {};
    for (int i = first; i < last; ++i) aim.target = aim.target + middle(i) * (1.0 / (last - first));
    if (focused == JOINT) {
        aim.target = fighters::all[size_t(first)].joints[size_t(lastJoint)].pos;
        aim.distance = 2.5;
        return aim;
    }
    aim.target.z = std::max(aim.target.z * 0.8, 0.5);
    const Vector3Base apart = alone == both && count > 1 ? middle(1) - middle(0) : Vector3Base{};
    if (std::hypot(apart.x, apart.y) >= 0.4) {
        const double side = std::atan2(apart.y, apart.x) - std::numbers::pi / 2;
        const double turn = shortest(side - framed.side);
        aim.side = framed.side + (std::abs(turn) > std::numbers::pi / 2 ? shortest(turn + std::numbers::pi) : turn);
    }
    aim.distance = std::max(3.1, reach(aim, first, last));
    return aim;
}

void follow() {
    const bool isNew = seenGame != match::games; // the fighters have leapt, too
    if (isNew) framed.side = 0;                  // with the first one at the left
    const Aim to = frameFight();
    if (isNew) {
        framed = to;
        if (!fighters::all.empty()) seenGame = match::games;
        return;
    }
    const double share = 1 - std::exp(-3 * passed), turning = 1 - std::exp(-1.5 * passed);
    framed.target = {toward(framed.target.x, to.target.x, share), toward(framed.target.y, to.target.y, share),
                     toward(framed.target.z, to.target.z, share)};
    framed.distance = toward(framed.distance, to.distance, share);
    framed.side = toward(framed.side, to.side, turning);
}

void turn(double side, double rise) {
    const Camera before = lookFrom(wanted());
    byHand.side += side;
    byHand.rise = std::clamp(byHand.rise + rise, -steepest - base().rise, steepest - base().rise);
    if (mode == CAMERA_MODE::FREE) byHand.target = byHand.target + (before.pos - lookFrom(wanted()).pos);
}
void approach(double steps) {
    if (mode == CAMERA_MODE::FREE)
        byHand.target = byHand.target + camera::axes(camera::view).forward * (steps * 0.3 * camera::freedom.pace);
    else
        byHand.distance =
            std::clamp(byHand.distance * std::exp(-0.1 * steps * camera::freedom.pace),
                       camera::freedom.minimum / base().distance, camera::freedom.maximum / base().distance);
}
}

void scene::aimCamera() {
    const double now = clock_real();
    passed = std::clamp(now - std::exchange(seen, now), 0.0, 0.1);
    placed = false;
    follow();
    if (const auto key = match::keyframedView()) {
        camera::view = {key->pos, key->lookat, camera::view.fov};
        adopt(aimOf(camera::view)); // where the player takes it over when the replay is held
        keyframed = true;
        return;
    }
    if (keyframed && !match::world.replay_mode) startMode(mode, 0.6);
    keyframed = keyframed && match::world.replay_mode;
    gliding = std::max(gliding - passed, 0.0);
    Aim aim = wanted();
    if (gliding > 0) {
        const double left = gliding / glideTime, share = left * left * (3 - 2 * left);
        aim.target = aim.target + (leaving.target - aim.target) * share;
        aim.side += shortest(leaving.side - aim.side) * share;
        aim.rise += (leaving.rise - aim.rise) * share;
        aim.distance += (leaving.distance - aim.distance) * share;
    }
    camera::view = lookFrom(aim);
}

void scene::placeCamera(const Vector3Base& pos, const Vector3Base& lookat) {
    camera::view = {pos, lookat, camera::view.fov};
    standing = true;
    adopt(aimOf(camera::view));
}
void scene::turnCamera(int player) {
    const int before = followed;
    startMode(CAMERA_MODE::DEFAULT, 0.4);
    followed = before == player ? both : player;
}
void scene::dragCamera(double dx, double dy) {
    if (!camera::freedom.byMouse) return;
    const int inverted = get_option("invertedcam");
    const auto sensitivity = [](const char* option) { return get_option(option) ? get_option(option) / 100.0 : 1; };
    turn(-dx * 0.3 * degree * sensitivity("camerasensitivityh") * (inverted & 1 ? -1 : 1),
         dy * 0.3 * degree * sensitivity("camerasensitivityy") * (inverted & 2 ? -1 : 1));
}
void scene::zoomCamera(double steps) {
    if (camera::freedom.byMouse) approach(steps);
}
void scene::steerCamera(double right, double forth, double up) {
    if (!camera::freedom.byKeys || (right == 0 && forth == 0 && up == 0)) return;
    if (mode == CAMERA_MODE::FREE) {
        const auto axes = camera::axes(camera::view);
        const Vector3Base way = axes.right * right + axes.forward * forth + Vector3Base{0, 0, up};
        byHand.target = byHand.target + way * (3 * passed * camera::freedom.pace);
        return;
    }
    turn(right * 100 * degree * passed, up * 50 * degree * passed);
    approach(forth * 12 * passed);
}

CameraInfo get_camera_info() {
    const Camera& view = camera::view;
    const Vector3Base away = view.pos - view.lookat;
    return {view.pos,
            view.lookat,
            camera::axes(view).right,
            {std::hypot(away.x, away.y), std::atan2(away.y, away.x) / degree}};
}
void set_camera_pos(double x, double y, double z) {
    journal::call("set_camera_pos", x, y, z);
    if (!std::isfinite(x + y + z)) return;
    camera::view.pos = {x, y, z};
    placed = true;
    if (isFree()) adopt(aimOf(camera::view));
}
void set_camera_lookat(double x, double y, double z) {
    journal::call("set_camera_lookat", x, y, z);
    if (!std::isfinite(x + y + z)) return;
    camera::view.lookat = {x, y, z};
    placed = true;
    if (isFree()) adopt(aimOf(camera::view));
}

CameraState get_camera_mode() { return {mode, CAMERA_CACHE_MODE::NONE}; }
// The free cameras begin where the view is. The others begin with a look of their own, unless the client has placed the
// camera in this very frame: so it hands a view over.
void set_camera_mode(int newMode) {
    journal::call("set_camera_mode", newMode);
    if (newMode < CAMERA_MODE::DEFAULT || newMode > CAMERA_MODE::FREE_ORBITAL) return;
    startMode(newMode, 0.4);
    if (isFree() || placed) adopt(aimOf(camera::view));
}
void reset_camera(double transition) {
    journal::call("reset_camera", transition);
    startMode(CAMERA_MODE::DEFAULT, 0.6 * transition);
}
// Tori from the front, a little from the side, as somebody may stand before him.
void start_morvashop_camera(double angle) {
    journal::call("start_morvashop_camera", angle);
    startMode(CAMERA_MODE::TORI, 0.4);
    if (fighters::all.empty()) return;
    const auto& joints = fighters::all[0].joints;
    const Vector3Base right = joints[JOINTS::R_SHOULDER].pos - joints[JOINTS::L_SHOULDER].pos;
    const double front = std::atan2(right.x, -right.y), aside = shortest(framed.side - front) < 0 ? -15 : 15;
    byHand.side = front + (aside + angle) * degree - framed.side;
}

void enable_camera_movement() {
    journal::call("enable_camera_movement");
    camera::freedom.byKeys = true;
}
void disable_camera_movement() {
    journal::call("disable_camera_movement");
    camera::freedom.byKeys = false;
}
void enable_mouse_camera_movement() {
    journal::call("enable_mouse_camera_movement");
    camera::freedom.byMouse = true;
}
void disable_mouse_camera_movement() {
    journal::call("disable_mouse_camera_movement");
    camera::freedom.byMouse = false;
}

void set_fov(double degrees) {
    journal::call("set_fov", degrees);
    camera::view.fov = std::clamp(degrees, 5.0, 150.0);
}
void set_camera_range(double newMinimum, double newMaximum, double speed) {
    journal::call("set_camera_range", newMinimum, newMaximum, speed);
    camera::freedom.minimum = std::max(newMinimum, 0.05);
    camera::freedom.maximum = std::max(newMaximum, camera::freedom.minimum);
    camera::freedom.pace = speed;
}
void set_camera_angle(double degrees) {
    journal::call("set_camera_angle", degrees);
    byHand.side = degrees * degree - base().side;
}
CameraDepthOfFieldInfo enable_depth_of_field(double focalLength, double fstop) {
    journal::call("enable_depth_of_field", focalLength, fstop);
    return {0, focalLength, fstop};
}
CameraDepthOfFieldInfo disable_depth_of_field() {
    journal::call("disable_depth_of_field");
    return {};
}
