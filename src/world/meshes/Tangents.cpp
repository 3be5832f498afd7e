/*
 * Sums for each vertex the directions of growing u and v over the triangles that share it, then
 * squares the first to the normal and keeps only a sign of the second.
 */
#include "world/meshes/Tangents.h"

#include "engine/render/Mesh.h"

void SolveTangents(Mesh& mesh) {
  const size_t count = mesh.vertices.size();
  std::vector<Vec3> alongU(count), alongV(count);
  for (const std::vector<int>& indices : mesh.submeshes) {
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
      const int a = indices[i], b = indices[i + 1], c = indices[i + 2];
      const Vec3 edge1 = mesh.vertices[b] - mesh.vertices[a], edge2 = mesh.vertices[c] - mesh.vertices[a];
      const Vec2 uv1 = mesh.uv[b] - mesh.uv[a], uv2 = mesh.uv[c] - mesh.uv[a];
      const float area = uv1.x * uv2.y - uv2.x * uv1.y;
      // A triangle without area in the picture has no such direction, and dividing by zero would
      // spoil the sums of its corners.
      if (area == 0) continue;
      const Vec3 u = (edge1 * uv2.y - edge2 * uv1.y) / area, v = (edge2 * uv1.x - edge1 * uv2.x) / area;
      for (const int corner : {a, b, c}) {
        alongU[corner] += u;
        alongV[corner] += v;
      }
    }
  }

  mesh.tangents.resize(count);
  for (size_t i = 0; i < count; ++i) {
    const Vec3 normal = mesh.normals[i];
    const Vec3 tangent = Normalize(alongU[i] - normal * Dot(normal, alongU[i]));
    mesh.tangents[i] = Vec4(tangent, Sign(Dot(Cross(normal, tangent), alongV[i])));
  }
}
