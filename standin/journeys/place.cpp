#include "client/base/text.h"
#include "engine/camera.h"
#include "standin/input.h"
#include "standin/journeys/play.h"
#include <algorithm>
#include <cmath>

using screen::Seen;

namespace {

std::vector<Seen> textsOrPictures(const std::string& pattern) {
    auto found = screen::texts(pattern);
    return found.empty() ? screen::pictures(pattern) : found;
}

// The one that is nearest to another, or the last.
std::optional<Seen> choose(const std::vector<Seen>& found, const std::optional<Seen>& near) {
    if (found.empty()) return {};
    if (!near) return found.back();
    const auto distance = [&](const Seen& seen) {
        const auto &a = near->box, &b = seen.box;
        return std::pair(screen::distance(a, b), std::hypot(a.middleX() - b.middleX(), a.middleY() - b.middleY()));
    };
    return *std::ranges::min_element(found, {}, distance);
}

std::vector<Seen> boxesNear(const Seen& text) {
    auto found = screen::boxes();
    const auto isElsewhere = [&](const Seen& box) { return !screen::isSameRow(box.box, text.box); };
    if (!std::ranges::all_of(found, isElsewhere)) std::erase_if(found, isElsewhere);
    return found;
}

// "tori.joint.4", "uke.body.0"
std::optional<Vector3Base> fightersPart(std::string_view name) {
    const int player = name.starts_with("uke.") ? 1 : 0;
    if (!player && !name.starts_with("tori.")) return {};
    name.remove_prefix(name.find('.') + 1);
    const auto part = parseNumber(name.substr(std::min(name.find('.') + 1, name.size())));
    if (part && name.starts_with("joint.")) return get_joint_screen_pos(player, int(*part));
    if (part && name.starts_with("body.")) return get_body_screen_pos(player, int(*part));
    return {};
}

std::string missing(const std::string& pattern) {
    const std::string nearest = screen::nearestText(pattern);
    return '"' + plain(pattern) + "\" isn't on the screen" + (nearest.empty() ? "" : "; there is \"" + nearest + '"');
}
}

journey::Point journey::place(Words& words) {
    if (words.empty()) return {input::x, input::y};
    if (words.take("by")) {
        const double dx = words.number(), dy = words.number();
        words.end();
        return {input::x + dx, input::y + dy};
    }
    const bool isBox = words.take("box"), startsWithNumber = words.isNumber();
    const std::string wanted = isBox ? "" : words.pattern();
    if (startsWithNumber && words.isNumber()) {
        const double y = words.number();
        words.end();
        return {*parseNumber(wanted), y};
    }
    if (const auto part = fightersPart(wanted)) {
        words.end();
        return {part->x, part->y};
    }
    std::optional<std::string> near;
    if (words.take("near")) near = words.pattern();
    words.end();
    if (isBox && !near) throw JourneyError("a box is named by the text that it is near");

    const auto found = await([&]() -> std::optional<Seen> {
        std::optional<Seen> nearText;
        if (near && !(nearText = choose(screen::texts(*near), {}))) return {};
        return choose(isBox ? boxesNear(*nearText) : textsOrPictures(wanted), nearText);
    });
    if (found) return {found->box.middleX(), found->box.middleY()};
    if (near && screen::texts(*near).empty()) throw JourneyError(missing(*near));
    throw JourneyError(isBox ? "there is no box on the screen" : missing(wanted));
}
