#include "client/ui/aside.h"
#include "engine/camera.h"
#include "engine/globals.h"
#include "engine/hooks.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr const char* set = "__mvAside";
std::vector<UIElement*> covers;

struct Step {
    double aside = 0; // to the right, in layout units
    double away = 1;  // times as far
};
Step taken;

bool isInWindow(const UIElement* e) { return e->isDisplayed() && e->pos.y < WIN_H && e->pos.y + e->size.h > 0; }

Step wanted() {
    std::vector<std::pair<double, double>> taken; // from, to
    for (const UIElement* e : covers)
        if (isInWindow(e)) taken.emplace_back(e->pos.x, e->pos.x + e->size.w);
    if (taken.empty()) return {};
    std::ranges::sort(taken);
    taken.emplace_back(WIN_W, WIN_W);
    double left = 0, middle = 0, widest = 1;
    for (const auto& [from, to] : taken) {
        if (from - left > widest) {
            widest = from - left;
            middle = left + widest / 2;
        }
        left = std::max(left, to);
    }
    const double fighters = 0.95 * WIN_H; // about as wide as they stand before each other
    if (widest < fighters / 3) return {}; // no place is better than another
    return {middle - WIN_W / 2, std::max(1., fighters / widest)};
}

void glide() {
    const double share = UIElement::lightUIMode ? 1 : 1 - std::exp(-0.13 * UIElement::frames);
    const auto move = [share](double& now, double to, double nearly) {
        now += (to - now) * share;
        if (std::abs(to - now) < nearly) now = to;
    };
    const Step to = wanted();
    move(taken.aside, to.aside, 0.5);
    move(taken.away, to.away, 0.002);
}

void step() {
    glide();
    if (covers.empty() && taken.aside == 0 && taken.away == 1) return remove_hook("camera", set);
    const int mode = get_camera_mode().mode;
    if (mode == CAMERA_MODE::FREE || mode == CAMERA_MODE::FREE_ORBITAL) return; // it stands where the player puts it
    const auto [from, at, perp, other] = get_camera_info();
    const double x = at.y - from.y, y = from.x - at.x, length = std::hypot(x, y); // to the viewer's right
    if (length < 0.01) return;
    const double unit =
        get_screen_pos(at.x + x / length, at.y + y / length, at.z).x - get_screen_pos(at.x, at.y, at.z).x;
    if (!(unit > 0)) return;
    const double by = taken.aside / unit / length, far = taken.away;
    set_camera_lookat(at.x - by * x, at.y - by * y, at.z);
    set_camera_pos(at.x + (from.x - at.x) * far - by * x, at.y + (from.y - at.y) * far - by * y,
                   at.z + (from.z - at.z) * far);
}
}

void standBeside(const ElementRef& cover) {
    if (cover->destroyed) return;
    covers.push_back(cover.get());
    cover->atEnd([e = cover.get()] { std::erase(covers, e); });
    add_hook("camera", set, step);
}
