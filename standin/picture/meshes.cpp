#include "standin/fight/space.h"
#include "standin/picture/models.h"
#include "standin/picture/shapes.h"
#include <numbers>

using namespace space;

namespace {

constexpr double pi = std::numbers::pi;

Vertex vertex(const Vector3Base& corner, const Vector3Base& outward, double x, double y) {
    return {{float(corner.x), float(corner.y), float(corner.z)},
            {float(outward.x), float(outward.y), float(outward.z)},
            {float(x), float(y)}};
}

// A sheet of squares, given row by row from its top left as seen from outside.
template <class F>
void addSheet(Model& model, int rows, int columns, F&& vertexAt) {
    const auto first = std::uint32_t(model.vertices.size());
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) model.vertices.push_back(vertexAt(row, column));
    const auto across = std::uint32_t(columns + 1);
    for (std::uint32_t row = 0; row < std::uint32_t(rows); ++row)
        for (std::uint32_t column = 0; column < std::uint32_t(columns); ++column) {
            const std::uint32_t corner = first + row * across + column, below = corner + across;
            for (const std::uint32_t index : {corner, below, corner + 1, corner + 1, below, below + 1})
                model.indices.push_back(index);
        }
}

// Each side shows the whole texture upright. Its edges bend through 45 degrees, in that many steps.
void addBox(Model& model, int steps) {
    constexpr struct {
        Vector3Base outward, right, down;
    } sides[] = {{{0, -1, 0}, {1, 0, 0}, {0, 0, -1}}, {{1, 0, 0}, {0, 1, 0}, {0, 0, -1}},
                 {{0, 1, 0}, {-1, 0, 0}, {0, 0, -1}}, {{-1, 0, 0}, {0, -1, 0}, {0, 0, -1}},
                 {{0, 0, 1}, {1, 0, 0}, {0, -1, 0}},  {{0, 0, -1}, {1, 0, 0}, {0, 1, 0}}};
    for (const auto& side : sides)
        addSheet(model, 2 * steps + 1, 2 * steps + 1, [&](int row, int column) {
            const auto end = [&](int i) { return i <= steps ? -1.0 : 1.0; };
            const auto bend = [&](int i) {
                return steps ? std::tan((i <= steps ? i - steps : i - steps - 1) * pi / 4 / steps) : 0;
            };
            const Vector3Base outward = side.outward + side.right * bend(column) + side.down * bend(row);
            return vertex(side.outward + side.right * end(column) + side.down * end(row),
                          outward * (1 / length(outward)), (end(column) + 1) / 2, (end(row) + 1) / 2);
        });
}

Vector3Base onSphere(double around, double down) { // 0 to 1; the texture's middle looks along -y
    const double flat = std::sin(down * pi), turn = (around - 0.5) * 2 * pi;
    return {flat * std::sin(turn), -flat * std::cos(turn), std::cos(down * pi)};
}

void addSphere(Model& model, int rows) {
    addSheet(model, rows, 2 * rows, [&](int row, int column) {
        const double around = column / (2.0 * rows), down = double(row) / rows;
        return vertex({}, onSphere(around, down), around, down);
    });
}

// Round above and flat below, which takes a core as wide as the radius.
void addHalfSphere(Model& model, int rows) {
    constexpr Vector3Base down = {0, 0, -1};
    addSheet(model, rows + 2, 4 * rows, [&](int row, int column) {
        const double around = column / (4.0 * rows);
        const Vector3Base outward = onSphere(around, std::min(row, rows) / (2.0 * rows));
        if (row <= rows) return vertex({}, outward, around, 0);
        return vertex(row == rows + 1 ? outward - down : down * -1, down, around, 0);
    });
}

// The texture's width lies along the capsule, from its upper end to the lower one.
void addCapsule(Model& model) {
    constexpr int rings = 6, slices = 24;
    addSheet(model, 2 * rings + 1, slices, [](int row, int column) {
        const bool upper = row <= rings;
        const double down = (upper ? row : row - 1) / (2.0 * rings), around = double(column) / slices;
        return vertex({0, 0, upper ? 1.0 : -1.0}, onSphere(around, down), upper ? down * 0.4 : 0.6 + down * 0.4,
                      around);
    });
}
}

Model makeMesh(int mesh) {
    Model model;
    if (mesh == Mesh::BOX) addBox(model, 0);
    if (mesh == Mesh::ROUNDED_BOX) addBox(model, 1);
    if (mesh == Mesh::CAPSULE) addCapsule(model);
    if (mesh == Mesh::SPHERE) addSphere(model, 24);
    if (mesh == Mesh::SMALL_SPHERE) addSphere(model, 10);
    if (mesh == Mesh::HALF_SPHERE) addHalfSphere(model, 12);
    if (mesh == Mesh::DISK)
        addSheet(model, 1, 128, [](int row, int column) { return vertex({column / 128.0, double(row), 0}, {}, 0, 0); });
    if (mesh == Mesh::LINE)
        addSheet(model, 1, 1, [](int row, int column) { return vertex({double(column), row * 2 - 1.0, 0}, {}, 0, 0); });
    if (mesh == Mesh::GLOW)
        addSheet(model, 1, 1, [](int row, int column) {
            return vertex({column * 2 - 1.0, row * 2 - 1.0, 0}, {}, 0, 0);
        });
    model.parts = {{0, int(model.indices.size())}};
    return model;
}
