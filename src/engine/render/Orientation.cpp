/*
 * Carries normals and triangle indices through a transform, and tells by the determinant's sign
 * whether it mirrors.
 */
#include "engine/render/Orientation.h"

bool IsMirroring(const Mat4& transform) { return glm::determinant(glm::mat3(transform)) < 0; }

glm::mat3 NormalMatrix(const Mat4& transform) {
  // The cofactors need no inverse, and so also serve a transform that flattens.
  const Vec3 x = transform[0], y = transform[1], z = transform[2];
  const glm::mat3 cofactors(glm::cross(y, z), glm::cross(z, x), glm::cross(x, y));
  // This dot product is the determinant, so a mirror's cofactors change sign here and normals stay
  // on their own side of the surface.
  return glm::dot(x, cofactors[0]) < 0 ? -cofactors : cofactors;
}

void AppendTriangles(std::vector<int>& to, const std::vector<int>& from, int firstVertex, bool reversed) {
  const size_t start = to.size();
  // Takes whole triples only: 7 indices add 6.
  to.resize(start + from.size() / 3 * 3);
  int* out = to.data() + start;
  for (size_t i = 0; i + 2 < from.size(); i += 3) {
    *out++ = firstVertex + from[i];
    *out++ = firstVertex + from[reversed ? i + 2 : i + 1];
    *out++ = firstVertex + from[reversed ? i + 1 : i + 2];
  }
}
