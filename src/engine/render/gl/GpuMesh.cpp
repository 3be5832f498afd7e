/*
 * Turns meshes into interleaved vertices and indices on the graphics card. `Of` keeps one copy per
 * mesh and uploads again when the mesh is stale or the context was replaced. `Sides` later
 * reorders that copy by side on first request, and a fresh upload through `Of` discards the sides
 * again.
 */
#include "engine/render/gl/GpuMesh.h"

#include "engine/render/Orientation.h"

namespace {

template <class T>
void Interleave(GpuVertex* to, size_t count, T GpuVertex::*member, const std::vector<T>& values) {
  const T* from = values.data();
  for (size_t i = 0, end = std::min(count, values.size()); i < end; ++i) to[i].*member = from[i];
}

/// Vertices that lie in the order in which they are read are quicker to fetch.
std::vector<GpuVertex> InOrderOfUse(const std::vector<GpuVertex>& vertices, std::vector<int>& indices) {
  std::vector<GpuVertex> used;
  std::vector<int> moved(vertices.size(), -1);
  for (int& index : indices) {
    if (moved[index] < 0) {
      moved[index] = int(used.size());
      used.push_back(vertices[index]);
    }
    index = moved[index];
  }
  return used;
}

}  // namespace

void GpuVertex::Append(std::vector<GpuVertex>& to, const Mesh& mesh) {
  const size_t count = mesh.vertices.size();
  // Growing the vector fills in the members' defaults, which remain wherever the mesh's own array
  // is missing or too short.
  to.resize(to.size() + count);
  GpuVertex* added = to.data() + to.size() - count;
  Interleave(added, count, &GpuVertex::position, mesh.vertices);
  Interleave(added, count, &GpuVertex::normal, mesh.normals);
  Interleave(added, count, &GpuVertex::uv, mesh.uv);
  Interleave(added, count, &GpuVertex::uv2, mesh.uv2);
  Interleave(added, count, &GpuVertex::color, mesh.colors);
  Interleave(added, count, &GpuVertex::tangent, mesh.tangents);
}

GpuMesh::GpuMesh() {
  // The vertex array records the index buffer and the attribute layout, so `Draw` has to bind
  // nothing else.
  glBindVertexArray(vertexArray);
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
  GLuint location = 0;
  size_t offset = 0;
  // These are the float counts of `GpuVertex`'s members in order, giving offsets 0, 12, 24, 32, 40
  // and 56. A change to the struct must be repeated here.
  for (const int floats : {3, 3, 2, 2, 4, 4}) {
    glEnableVertexAttribArray(location);
    glVertexAttribPointer(location++, floats, GL_FLOAT, GL_FALSE, sizeof(GpuVertex), reinterpret_cast<void*>(offset));
    offset += floats * sizeof(float);
  }
}

GpuMesh& GpuMesh::Of(const Mesh& mesh) {
  std::shared_ptr<GpuMesh>& copy = mesh.gpu.resource;
  const bool first = !copy || !copy->IsAlive();
  if (first) copy = std::make_shared<GpuMesh>();
  if (!first && !mesh.gpu.stale) return *copy;

  std::vector<GpuVertex> vertices;
  std::vector<int> indices;
  GpuVertex::Append(vertices, mesh);
  copy->submeshes.clear();
  copy->sides.clear();
  for (const std::vector<int>& triangles : mesh.submeshes) {
    const int start = int(indices.size());
    AppendTriangles(indices, triangles, 0, false);
    copy->submeshes.push_back({start, int(indices.size()) - start});
  }
  // A mesh that is uploaded a second time is expected to change again, hence the other usage hint.
  copy->Upload(vertices, indices, first ? GL_STATIC_DRAW : GL_DYNAMIC_DRAW);
  mesh.gpu.stale = false;
  return *copy;
}

void GpuMesh::Upload(const std::vector<GpuVertex>& vertices, const std::vector<int>& indices, GLenum usage) {
  glBindVertexArray(vertexArray);
  // Unlike the index buffer, this binding is not part of the vertex array's state.
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
  glBufferData(GL_ARRAY_BUFFER, vertices.size() * sizeof(GpuVertex), vertices.data(), usage);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof(int), indices.data(), usage);
}

const std::vector<MeshSide>& GpuMesh::Sides(const Mesh& mesh) {
  if (sides.empty()) {
    std::vector<int> indices;
    AppendTriangles(indices, mesh.submeshes[0], 0, false);
    sides = MeshSide::Sort(indices, mesh);
    std::vector<GpuVertex> vertices;
    GpuVertex::Append(vertices, mesh);
    // The buffers are replaced by sorted ones, so the ranges of the sides fit only after this
    // upload.
    Upload(InOrderOfUse(vertices, indices), indices, GL_STATIC_DRAW);
  }
  return sides;
}

void GpuMesh::Draw(Range range) const {
  glBindVertexArray(vertexArray);
  glDrawElements(GL_TRIANGLES, range.count, GL_UNSIGNED_INT, reinterpret_cast<void*>(range.first * sizeof(int)));
}
