#include "poses.h"
#include <cmath>
#include <numbers>
#include <sstream>
#include <stdexcept>

namespace {

struct Point {
    double x, y;
};
Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
Point turn(Point p, double degrees) {
    const double angle = degrees * std::numbers::pi / 180, c = std::cos(angle), s = std::sin(angle);
    return {p.x * c - p.y * s, p.x * s + p.y * c};
}

struct Arm {
    double upper, lower;
};
struct Leg {
    double thigh, shin, foot;
};
struct Pose {
    std::string name;
    double hips, chest, head;
    Arm nearArm, farArm;
    Leg nearLeg, farLeg;
};
std::istream& operator>>(std::istream& in, Arm& arm) { return in >> arm.upper >> arm.lower; }
std::istream& operator>>(std::istream& in, Leg& leg) { return in >> leg.thigh >> leg.shin >> leg.foot; }
std::istream& operator>>(std::istream& in, Pose& pose) {
    return in >> pose.name >> pose.hips >> pose.chest >> pose.head >> pose.nearArm >> pose.farArm >> pose.nearLeg >>
           pose.farLeg;
}

void add(std::ostream& drawing, const char* part, Point joint, double turned) {
    drawing << "<use href='#" << part << "' transform='translate(" << joint.x << ' ' << joint.y << ") rotate(" << turned
            << ")'/>";
}

// Adds a part that hangs from a joint, and gives the joint at its other end.
Point hang(std::ostream& drawing, const char* part, Point joint, double direction, double length) {
    add(drawing, part, joint, -direction);
    return joint + turn({0, length}, -direction);
}
void hang(std::ostream& drawing, Point shoulder, const Arm& arm) {
    const Point elbow = hang(drawing, "arm", shoulder, arm.upper, 36);
    add(drawing, "forearm", elbow, -arm.lower);
}
void hang(std::ostream& drawing, Point hip, const Leg& leg) {
    const Point knee = hang(drawing, "thigh", hip, leg.thigh, 46), ankle = hang(drawing, "shin", knee, leg.shin, 46);
    add(drawing, "foot", ankle, -leg.foot);
}

void draw(std::ostream& drawing, const Pose& pose) {
    const Point hips{0, 0}, waist = turn({0, -24}, pose.hips);
    const auto onChest = [&](double x, double y) { return waist + turn({x, y}, pose.chest); };
    drawing << "<g id='" << pose.name << "'><g filter='url(#far)'>";
    hang(drawing, onChest(6, -38), pose.farArm);
    hang(drawing, {4, 2}, pose.farLeg);
    drawing << "</g>";
    hang(drawing, {-3, 2}, pose.nearLeg);
    add(drawing, "hips", hips, pose.hips);
    add(drawing, "chest", waist, pose.chest);
    add(drawing, "head", onChest(1, -48), pose.head);
    add(drawing, "belt", hips, pose.hips);
    hang(drawing, onChest(-4, -38), pose.nearArm);
    drawing << "</g>\n";
}
}

std::string drawPoses(const std::string& table) {
    std::istringstream lines(table);
    std::ostringstream drawings;
    for (std::string line; std::getline(lines, line);) {
        if (line.empty() || line[0] == '#') continue;
        Pose pose;
        if (!(std::istringstream(line) >> pose)) throw std::runtime_error("can't read the pose \"" + line + "\"");
        draw(drawings, pose);
    }
    return drawings.str();
}
