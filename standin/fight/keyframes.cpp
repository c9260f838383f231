#include "standin/fight/course.h"
#include "standin/fight/space.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include <algorithm>

using namespace space;

namespace {

std::vector<CameraKeyFrame>& keys() { return recorder::recording.keyframes; }

auto find(int frame) { return std::ranges::lower_bound(keys(), frame, {}, &CameraKeyFrame::frame); }
bool isAt(std::vector<CameraKeyFrame>::iterator key, int frame) { return key != keys().end() && key->frame == frame; }

CameraKeyFrame& at(int frame) {
    auto key = find(frame);
    if (isAt(key, frame)) return *key;
    const CameraInfo camera = get_camera_info();
    return *keys().insert(key, {.frame = frame, .pos = camera.pos, .lookat = camera.lookat});
}
void aim(CameraKeyFrame& key) {
    const CameraInfo camera = get_camera_info();
    key.pos = camera.pos;
    key.lookat = camera.lookat;
}

// They stay with the replay that they were made for.
void keep() {
    if (playback::file.empty()) return;
    const std::string path = "replay/" + playback::file;
    if (const auto text = folder::read(path)) folder::write(path, replay::withKeyframes(*text, keys()));
}

// A smooth way through four points, from the second to the third.
Vector3Base glide(const Vector3Base& before, const Vector3Base& from, const Vector3Base& to, const Vector3Base& after,
                  double way) {
    const Vector3Base leave = (to - before) * 0.5, arrive = (after - from) * 0.5;
    const double w2 = way * way, w3 = w2 * way;
    return from * (2 * w3 - 3 * w2 + 1) + leave * (w3 - 2 * w2 + way) + to * (3 * w2 - 2 * w3) + arrive * (w3 - w2);
}
}

std::optional<match::View> match::keyframedView() {
    if (!playback::runs()) return {};
    const auto next = std::ranges::upper_bound(keys(), world.match_frame, {}, &CameraKeyFrame::frame);
    if (next == keys().begin()) return {};
    const auto here = std::prev(next);
    if (next == keys().end() || !here->interpolate) return View{here->pos, here->lookat};
    const auto before = here == keys().begin() ? here : std::prev(here);
    const auto after = std::next(next) == keys().end() ? next : std::next(next);
    const double way = double(world.match_frame - here->frame) / (next->frame - here->frame);
    return View{glide(before->pos, here->pos, next->pos, after->pos, way),
                glide(before->lookat, here->lookat, next->lookat, after->lookat, way)};
}

std::vector<CameraKeyFrame> get_camera_keyframes() { return keys(); }
int get_camera_keyframes_count() { return static_cast<int>(keys().size()); }

void save_camera_keyframe() {
    journal::call("save_camera_keyframe");
    if (!match::world.replay_mode) return;
    aim(at(match::world.match_frame));
    keep();
}
void save_camera_keyframe(int frame, double speed, bool updatePosition, bool interpolate) {
    journal::call("save_camera_keyframe", frame, speed, updatePosition, interpolate);
    if (!match::world.replay_mode || frame < 0) return;
    CameraKeyFrame& key = at(frame);
    key.speed = std::clamp(speed, replay::slowest, replay::fastest);
    key.interpolate = interpolate;
    if (updatePosition) aim(key);
    keep();
}
bool delete_camera_keyframe(int frame) {
    journal::call("delete_camera_keyframe", frame);
    const auto key = find(frame);
    if (!isAt(key, frame)) return false;
    keys().erase(key);
    keep();
    return true;
}
