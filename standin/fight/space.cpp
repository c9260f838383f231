#include "standin/fight/space.h"

using namespace space;

Turn space::unit(const Turn& a) {
    const double size = std::sqrt(a.w * a.w + a.x * a.x + a.y * a.y + a.z * a.z);
    return size > 0 ? Turn{a.w / size, a.x / size, a.y / size, a.z / size} : Turn{};
}

// By series, as the library's sine differs in its last digit between machines.
Turn space::about(const Vector3Base& axis, double degrees) {
    const double whole = degrees - 720 * std::floor(degrees / 720 + 0.5);
    const double angle = whole / 8 * 3.14159265358979323846 / 180,
                 square = angle * angle; // a quarter of the half angle
    const double sine = angle * (1 - square / 6 * (1 - square / 20 * (1 - square / 42 * (1 - square / 72))));
    const double cosine =
        1 - square / 2 * (1 - square / 12 * (1 - square / 30 * (1 - square / 56 * (1 - square / 90))));
    const Turn quarter = {cosine, axis.x * sine, axis.y * sine, axis.z * sine}, half = quarter * quarter;
    return unit(half * half);
}

double space::angleAbout(const Turn& turn, const Vector3Base& axis) {
    const double sine = (turn.x * axis.x + turn.y * axis.y + turn.z * axis.z) * (turn.w < 0 ? -1 : 1);
    const double cosine = std::fabs(turn.w), size = std::sqrt(sine * sine + cosine * cosine);
    if (size == 0) return 180;
    double tangent = sine / (size + cosine); // of half the half angle; two halvings more make the series short
    for (int i = 0; i < 2; ++i) tangent /= 1 + std::sqrt(1 + tangent * tangent);
    const double square = tangent * tangent;
    return 16 * tangent * (1 - square * (1.0 / 3 - square * (1.0 / 5 - square * (1.0 / 7 - square / 9)))) / radians;
}

Turn space::fromAngles(double x, double y, double z) {
    return about({0, 0, 1}, z) * about({0, 1, 0}, y) * about({1, 0, 0}, x);
}

Turn space::fromMatrix(const MatrixMV& m) {
    const double trace = m.r0 + m.r5 + m.r10;
    if (trace > 0) return unit({1 + trace, m.r9 - m.r6, m.r2 - m.r8, m.r4 - m.r1});
    if (m.r0 >= m.r5 && m.r0 >= m.r10) return unit({m.r9 - m.r6, 1 + m.r0 - m.r5 - m.r10, m.r1 + m.r4, m.r2 + m.r8});
    if (m.r5 >= m.r10) return unit({m.r2 - m.r8, m.r1 + m.r4, 1 - m.r0 + m.r5 - m.r10, m.r6 + m.r9});
    return unit({m.r4 - m.r1, m.r2 + m.r8, m.r6 + m.r9, 1 - m.r0 - m.r5 + m.r10});
}

MatrixMV space::toMatrix(const Turn& a) {
    const Vector3Base x = a * Vector3Base{1, 0, 0}, y = a * Vector3Base{0, 1, 0}, z = a * Vector3Base{0, 0, 1};
    return {x.x, y.x, z.x, 0, x.y, y.y, z.y, 0, x.z, y.z, z.z, 0};
}
