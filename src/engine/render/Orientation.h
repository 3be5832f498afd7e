// What it takes to keep faces pointing outward under any transform, mirrors included.
#pragma once

#include <vector>

#include "engine/core/Math.h"

bool IsMirroring(const Mat4& transform);
/// Transforms normals; they come out at any length.
glm::mat3 NormalMatrix(const Mat4& transform);
/// Copies indices, moved up by `firstVertex`, and wound the other way if `reversed`.
void AppendTriangles(std::vector<int>& to, const std::vector<int>& from, int firstVertex, bool reversed);
