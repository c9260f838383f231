#include "client/ui/maths3d.h"
#include <algorithm>
#include <string>

using std::atan2, std::cos, std::sin;

namespace {

Matrix3 aboutX(double a) { return {{{1, 0, 0}, {0, cos(a), -sin(a)}, {0, sin(a), cos(a)}}}; }
Matrix3 aboutY(double a) { return {{{cos(a), 0, sin(a)}, {0, 1, 0}, {-sin(a), 0, cos(a)}}}; }
Matrix3 aboutZ(double a) { return {{{cos(a), -sin(a), 0}, {sin(a), cos(a), 0}, {0, 0, 1}}}; }
}

Matrix3 EulerRotation::toMatrix() const {
    constexpr double radians = std::numbers::pi / 180;
    return Utils3D::GetMatrixFromEuler(x * radians, y * radians, z * radians, convention);
}
MatrixMV EulerRotation::toMatrixMV() const { return Utils3D::MatrixToMatrixMV(toMatrix()); }

Matrix3 Utils3D::GetMatrixFromEuler(double x, double y, double z, std::string_view convention) {
    Matrix3 matrix = MatrixIdentity();
    for (const char axis : convention.empty() ? EULER_XYZ : convention)
        matrix = MatrixMultiply(axis == 'X' || axis == 'x'   ? aboutX(x)
                                : axis == 'Y' || axis == 'y' ? aboutY(y)
                                                             : aboutZ(z),
                                matrix);
    return matrix;
}

EulerRotation Utils3D::GetEulerFromMatrix(const Matrix3& m, std::string_view convention) {
    if (convention == EULER_XYZ) {
        const double x = atan2(-m[1][2], m[2][2]);
        const double y = atan2(m[0][2], m[2][2] * cos(x) - m[1][2] * sin(x));
        const double z = atan2(m[1][0] * cos(x) + m[2][0] * sin(x), m[1][1] * cos(x) + m[2][1] * sin(x));
        return EulerRotation::NewRadian(x, y, z, EULER_XYZ);
    }
    if (convention != EULER_ZYX)
        throw ScriptError("UIElement3D.GetEulerFromMatrix() unsupported convention: " + std::string(convention));
    const double y = std::asin(-std::clamp(m[2][0], -1., 1.));
    if (std::fabs(m[2][0]) < 0.99999)
        return EulerRotation::NewRadian(atan2(m[2][1], m[2][2]), y, atan2(m[1][0], m[0][0]), EULER_ZYX);
    return EulerRotation::NewRadian(0, y, atan2(-m[0][1], m[1][1]), EULER_ZYX); // x and z turn about the same axis
}
EulerRotation Utils3D::GetEulerFromMatrixMV(const MatrixMV& m) {
    return GetEulerFromMatrix({{{m.r0, m.r1, m.r2}, {m.r4, m.r5, m.r6}, {m.r8, m.r9, m.r10}}}, EULER_ZYX);
}

Matrix3 Utils3D::MatrixIdentity() { return {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}}; }
Matrix3 Utils3D::MatrixInverse(const Matrix3& m) {
    return {{{m[0][0], m[1][0], m[2][0]}, {m[0][1], m[1][1], m[2][1]}, {m[0][2], m[1][2], m[2][2]}}};
}
Matrix3 Utils3D::MatrixMultiply(const Matrix3& a, const Matrix3& b) {
    Matrix3 product{};
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j)
            for (int k = 0; k < 3; ++k) product[i][j] += a[i][k] * b[k][j];
    return product;
}
Matrix3 Utils3D::MatrixMultiply(const Matrix3& a, double n) {
    Matrix3 product = a;
    for (auto& row : product)
        for (double& number : row) number *= n;
    return product;
}
Vector3Base Utils3D::MatrixMultiply(const Vector3Base& p, const Matrix3& m) {
    return {p.x * m[0][0] + p.y * m[1][0] + p.z * m[2][0], p.x * m[0][1] + p.y * m[1][1] + p.z * m[2][1],
            p.x * m[0][2] + p.y * m[1][2] + p.z * m[2][2]};
}

MatrixMV Utils3D::MatrixToMatrixMV(const Matrix3& m) {
    return {.r0 = m[0][0],
            .r1 = m[1][0],
            .r2 = m[2][0],
            .r4 = m[0][1],
            .r5 = m[1][1],
            .r6 = m[2][1],
            .r8 = m[0][2],
            .r9 = m[1][2],
            .r10 = m[2][2]};
}
Matrix3 Utils3D::MatrixMVToMatrix(const MatrixMV& m) {
    return {{{m.r0, m.r4, m.r8}, {m.r1, m.r5, m.r9}, {m.r2, m.r6, m.r10}}};
}
