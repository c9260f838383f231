#pragma once
#include "engine/types.h"
#include <cmath>

// Vectors and turns in the world. Nothing here but +, -, *, / and roots, which give the same result on every machine.
namespace space {
constexpr Vector3Base operator+(const Vector3Base& a, const Vector3Base& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr Vector3Base operator-(const Vector3Base& a, const Vector3Base& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr Vector3Base operator*(const Vector3Base& a, double n) { return {a.x * n, a.y * n, a.z * n}; }
constexpr double dot(const Vector3Base& a, const Vector3Base& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3Base cross(const Vector3Base& a, const Vector3Base& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline double length(const Vector3Base& a) { return std::sqrt(dot(a, a)); }

constexpr double radians = 3.14159265358979323846 / 180; // of a degree

// A rotation as a unit quaternion.
struct Turn {
    double w = 1, x = 0, y = 0, z = 0;
    bool operator==(const Turn&) const = default;
};
constexpr Turn operator*(const Turn& a, const Turn& b) {
    return {a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z, a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y,
            a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x, a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w};
}
constexpr Turn inverse(const Turn& a) { return {a.w, -a.x, -a.y, -a.z}; }
constexpr Vector3Base operator*(const Turn& a, const Vector3Base& v) {
    const Vector3Base u = {a.x, a.y, a.z}, t = cross(u, v) * 2;
    return v + t * a.w + cross(u, t);
}
Turn unit(const Turn& turn);
Turn about(const Vector3Base& axis, double degrees);
double angleAbout(const Turn& turn, const Vector3Base& axis); // in degrees, -180 to 180
Turn fromAngles(double x, double y, double z);                // in degrees: first about x, then about y, then about z
Turn fromMatrix(const MatrixMV& matrix);
MatrixMV toMatrix(const Turn& turn);
}
