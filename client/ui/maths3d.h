#pragma once
#include "engine/types.h"
#include <array>
#include <cmath>
#include <numbers>
#include <string_view>

// Vectors and rotations. A point is a row that is multiplied on the left of a matrix, and rotations go from left to
// right: an element's own, then its parent's.

struct Vector2 : Vector2Base {
    static Vector2 New(double x = 0, double y = 0) { return {{x, y}}; }
    double magnitude() const { return std::hypot(x, y); }
    Vector2 multiply(double n) const { return {{x * n, y * n}}; }
    Vector2 add(const Vector2Base& other) const { return {{x + other.x, y + other.y}}; }
    Vector2 normalize() const { return magnitude() > 0 ? multiply(1 / magnitude()) : *this; }
    Vector2 clampMagnitude(double max) const {
        if (max <= 0) return {};
        return magnitude() > max ? multiply(max / magnitude()) : *this;
    }
};

struct Vector3 : Vector3Base {
    static Vector3 New(double x = 0, double y = 0, double z = 0) { return {{x, y, z}}; }
    double magnitude() const { return std::hypot(x, y, z); }
    Vector3 multiply(double n) const { return {{x * n, y * n, z * n}}; }
    Vector3 add(const Vector3Base& o) const { return {{x + o.x, y + o.y, z + o.z}}; }
    Vector3 cross(const Vector3Base& o) const { return {{y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}}; }
    Vector3 normalize() const { return magnitude() > 0 ? multiply(1 / magnitude()) : *this; }
    Vector3 clampMagnitude(double max) const {
        if (max <= 0) return {};
        return magnitude() > max ? multiply(max / magnitude()) : *this;
    }
};

// Rows of three numbers.
using Matrix3 = std::array<std::array<double, 3>, 3>;

inline constexpr std::string_view EULER_XYZ = "XYZ", EULER_ZYX = "ZYX";

// Angles in degrees.
struct EulerRotation {
    double x = 0, y = 0, z = 0;
    std::string_view convention = EULER_XYZ;

    static EulerRotation New(double x = 0, double y = 0, double z = 0, std::string_view convention = EULER_XYZ) {
        return {x, y, z, convention};
    }
    static EulerRotation NewRadian(double x = 0, double y = 0, double z = 0, std::string_view convention = EULER_XYZ) {
        constexpr double degrees = 180 / std::numbers::pi;
        return {x * degrees, y * degrees, z * degrees, convention};
    }
    Matrix3 toMatrix() const;
    MatrixMV toMatrixMV() const;
};

namespace Utils3D {
inline constexpr const char* ver = "5.72";

// Building and reading use the conventions for opposite products: what was built with "XYZ" is read back with "ZYX".
Matrix3 GetMatrixFromEuler(double x, double y, double z, std::string_view convention = EULER_XYZ); // radians
EulerRotation GetEulerFromMatrix(const Matrix3& matrix, std::string_view convention = EULER_XYZ);
EulerRotation GetEulerFromMatrixMV(const MatrixMV& matrix); // a body part's or an object's

Matrix3 MatrixIdentity();
Matrix3 MatrixInverse(const Matrix3& rotation);
Matrix3 MatrixMultiply(const Matrix3& a, const Matrix3& b);
Matrix3 MatrixMultiply(const Matrix3& a, double n);
Vector3Base MatrixMultiply(const Vector3Base& row, const Matrix3& b);

// The engine's form holds the columns of ours.
MatrixMV MatrixToMatrixMV(const Matrix3& matrix);
Matrix3 MatrixMVToMatrix(const MatrixMV& matrix);
}
