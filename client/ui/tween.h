#pragma once
#include "engine/types.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include <string_view>

// Easing. The ratio is the time since a start, from UIElement::clock, divided by a duration; it is clamped to 0..1, and
// the ends are exact.
namespace UITween {
inline double SineEaseIn(double ratio, double value = 1) {
    const double r = std::clamp(ratio, 0., 1.);
    return r == 0 || r == 1 ? value * r : value * (1 - std::cos(r * std::numbers::pi / 2));
}
inline double SineEaseOut(double ratio, double value = 1) {
    const double r = std::clamp(ratio, 0., 1.);
    return r == 0 || r == 1 ? value * r : value * std::sin(r * std::numbers::pi / 2);
}
inline double SineTween(double x, double y, double ratio) { return SineEaseOut(1 - ratio, x) + SineEaseIn(ratio, y); }
// Every channel of a colour.
inline void fade(Color& now, const Color& from, const Color& to, double ratio) {
    const double in = SineEaseIn(ratio), out = SineEaseOut(1 - ratio);
    now = {from.r * out + to.r * in, from.g * out + to.g * in, from.b * out + to.b * in, from.a * out + to.a * in};
}
inline double LinearEaseIn(double ratio, double value = 1) { return value * std::clamp(ratio, 0., 1.); }
inline double LinearEaseOut(double ratio, double value = 1) { return value * (1 - std::clamp(ratio, 0., 1.)); }
inline double LinearTween(double x, double y, double ratio) { return LinearEaseOut(ratio, x) + LinearEaseIn(ratio, y); }

// By the name of the curve: "sine", or anything else for a straight line.
inline double EaseIn(std::string_view mode, double ratio, double value = 1) {
    return mode == "sine" ? SineEaseIn(ratio, value) : LinearEaseIn(ratio, value);
}
inline double EaseOut(std::string_view mode, double ratio, double value = 1) {
    return mode == "sine" ? SineEaseOut(ratio, value) : LinearEaseOut(ratio, value);
}
inline double TweenValue(std::string_view mode, double x, double y, double ratio) {
    return mode == "sine" ? SineTween(x, y, ratio) : LinearTween(x, y, ratio);
}
}
