#pragma once
#include "standin/fight/space.h"
#include <optional>

// Where a ray enters a shape of the fight: how many lengths of `way` from its start. Nothing when it misses; a ray that
// begins inside meets nothing either.
std::optional<double> meet(const Vector3Base& from, const Vector3Base& way, int shape, const Vector3Base& sides,
                           const Vector3Base& pos, const MatrixMV& rot);
