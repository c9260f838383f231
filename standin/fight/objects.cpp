#include "standin/fight/fighters.h"
#include "standin/fight/numbers.h"
#include "standin/journal.h"
#include <algorithm>

using namespace space;

// The things that a mod places in the arena. Calls for one that it doesn't have find it at the origin, and change
// nothing: scripts are written for a mod that a player may have replaced.

namespace {
constexpr size_t mostObjects = 1000;

int shapeOf(std::string_view word) {
    if (word.starts_with("sphere")) return ODEBodyShapeType::BODY_SPHERE;
    return word.starts_with("cylinder") ? ODEBodyShapeType::BODY_CYLINDER : ODEBodyShapeType::BODY_BOX;
}
void readProperty(Object& object, std::string_view word, std::string_view value) {
    std::vector<double> n = numbersIn(value);
    n.resize(4);
    const auto near = [](double place) { return std::clamp(place, -10000., 10000.); }; // so that all of it stays finite
    const Vector3Base vector = {near(n[0]), near(n[1]), near(n[2])};
    Body& body = object.body;
    if (word == "shape") body.shape = shapeOf(value);
    if (word == "pos") body.motion.pos = vector;
    if (word == "color") object.color = {n[0], n[1], n[2], n[3]};
    if (word == "rot") body.motion.turn = fromAngles(n[0], n[1], n[2]);
    if (word == "sides") body.sides = {std::fabs(vector.x), std::fabs(vector.y), std::fabs(vector.z)};
    if (word == "mass") object.mass = std::clamp(n[0], 0.001, 1e6);
    if (word == "flag") object.flag = toInt(n[0]);
}

Object* objectAt(int id) { return id >= 0 && id < int(fighters::objects.size()) ? &fighters::objects[id] : nullptr; }
Object objectOr(int id) { return objectAt(id) ? *objectAt(id) : Object{}; }

template <class Change>
void change(int id, const Change& change) {
    Object* object = objectAt(id);
    if (!object) return;
    change(*object);
    fighters::show();
}
}

std::vector<Object> fighters::readObjects(const std::vector<std::string>& modLines) {
    std::vector<Object> found;
    size_t current = 0; // counted from 1, 0 between the blocks
    for (std::string_view line : modLines) {
        line.remove_prefix(std::min(line.find_first_not_of(" \t"), line.size()));
        const std::string_view word = line.substr(0, line.find(' '));
        std::string_view value = line.substr(word.size());
        value.remove_prefix(std::min(value.find_first_not_of(' '), value.size()));
        if (word == "env_obj") {
            const double number = numberOr(value, 0); // scripts name an object by it
            current = number >= 1 && number <= mostObjects ? static_cast<size_t>(number) : found.size() + 1;
            if (current > mostObjects) break;
            found.resize(std::max(found.size(), current));
        } else if (word == "#END")
            current = 0;
        else if (current)
            readProperty(found[current - 1], word, value);
    }
    return found;
}

Vector3Base get_obj_pos(int id) { return objectOr(id).body.pos; }
void set_obj_pos(int id, double x, double y, double z) {
    journal::call("set_obj_pos", id, x, y, z);
    if (id >= 0 && id < int(fighters::objectPins.size())) fighters::objectPins[id].reset();
    change(id, [&](Object& object) { object.body.motion.pos = {x, y, z}; });
}
Vector3Base get_obj_sides(int id) { return objectOr(id).body.sides; }
void set_obj_sides(int id, double x, double y, double z) {
    journal::call("set_obj_sides", id, x, y, z);
    change(id, [&](Object& object) { object.body.sides = {x, y, z}; });
}
MatrixMV get_obj_rot(int id) { return objectOr(id).body.rot; }
void set_obj_rot(int id, double x, double y, double z) {
    journal::call("set_obj_rot", id, x, y, z);
    change(id, [&](Object& object) { object.body.motion.turn = fromAngles(x, y, z); });
}
void set_obj_rot_m(int id, const MatrixMV& rot) {
    journal::call("set_obj_rot_m", id, rot);
    change(id, [&](Object& object) { object.body.motion.turn = fromMatrix(rot); });
}
void set_obj_force(int id, double x, double y, double z) {
    journal::call("set_obj_force", id, x, y, z);
    change(id, [&](Object& object) { bodies::push(object.body.motion, {x, y, z}, object.mass); });
}
Color get_obj_color(int id) { return objectOr(id).color; }
void set_obj_color(int id, double r, double g, double b, double a) {
    journal::call("set_obj_color", id, r, g, b, a);
    change(id, [&](Object& object) { object.color = {r, g, b, a}; });
}
Vector3Base get_obj_linear_vel(int id) { return objectOr(id).body.velocity; }
void set_obj_linear_vel(int id, double x, double y, double z) {
    journal::call("set_obj_linear_vel", id, x, y, z);
    change(id, [&](Object& object) { object.body.motion.velocity = {x, y, z}; });
}
Vector3Base get_obj_angular_vel(int id) { return objectOr(id).body.spin; }
void set_obj_angular_vel(int id, double x, double y, double z) {
    journal::call("set_obj_angular_vel", id, x, y, z);
    change(id, [&](Object& object) { object.body.motion.spin = {x, y, z}; });
}
int get_obj_flag(int id) { return objectOr(id).flag; }
void set_obj_flag(int id, int flags) {
    journal::call("set_obj_flag", id, flags);
    change(id, [&](Object& object) { object.flag = flags; });
}
int get_obj_vis(int id) { return objectOr(id).visibility; }
void set_obj_vis(int id, int visibility) {
    journal::call("set_obj_vis", id, visibility);
    change(id, [&](Object& object) { object.visibility = visibility; });
}
double get_obj_bounce(int id) { return objectOr(id).bounce; }
void set_obj_bounce(int id, double bounce) {
    journal::call("set_obj_bounce", id, bounce);
    change(id, [&](Object& object) { object.bounce = bounce; });
}
double get_obj_mass(int id) { return objectOr(id).mass; }
void set_obj_mass(int id, double mass) {
    journal::call("set_obj_mass", id, mass);
    change(id, [&](Object& object) { object.mass = mass; });
}
int get_obj_shape(int id) { return objectOr(id).body.shape; }
