/*
 * Holds triangle data, and a registry that makes shared meshes by name. Generators defined at file
 * scope enter themselves in the registry as the program starts, and `Mesh::Load` runs one for a
 * recipe it has not met, then keeps the result. Code that edits the arrays has to end with
 * `Apply`, which renews the bounds, empties sub-meshes with bad indices and marks the GPU copy
 * stale.
 */
#include "engine/render/Mesh.h"

#include <map>

#include "engine/core/Log.h"
#include "engine/render/MeshBuilder.h"

namespace {

// The map lives inside the function so that it exists as soon as the first generator registers,
// whichever source file's globals are set up first.
std::map<std::string, MeshGenerator::Function, std::less<>>& Generators() {
  static std::map<std::string, MeshGenerator::Function, std::less<>> generators;
  return generators;
}

std::shared_ptr<Mesh> MakeDisc() {
  constexpr int kSides = 48;
  MeshBuilder builder;
  const int center = builder.Vertex(kZero, -kForward, Vec2(0.5f));
  for (int i = 0; i < kSides; ++i) {
    const Vec2 rim = 0.5f * Vec2(std::sin(2 * kPi * i / kSides), std::cos(2 * kPi * i / kSides));
    builder.Vertex(Vec3(rim, 0), -kForward, rim + 0.5f);
    // The center is vertex 0 and the rim 1 to 48, so the last face wraps round to 0, 48, 1. A face
    // may name a rim vertex that is added only in the next turn.
    builder.Face(center, 1 + i, 1 + (i + 1) % kSides);
  }
  return builder.Build();
}

std::shared_ptr<Mesh> MakeSquare(Vec3 angles) {
  return MeshBuilder()
      .Place(kZero, angles)
      .Quad({-.5f, -.5f, 0}, {-.5f, .5f, 0}, {.5f, .5f, 0}, {.5f, -.5f, 0})
      .Build();
}

std::shared_ptr<Mesh> MakeColumn(float topRadius) {
  return MeshBuilder().Tube(-0.5f * kUp, 0.5f * kUp, 0.5f, topRadius, 20).Build();
}

const MeshGenerator quad("quad", [] { return MakeSquare(kZero); });
const MeshGenerator plane("plane", [] { return MakeSquare({90, 0, 0}); });
const MeshGenerator disc("disc", MakeDisc);
const MeshGenerator cube("cube", [] { return MeshBuilder().Box(kZero, kOne).Build(); });
const MeshGenerator sphere("sphere", [] { return MeshBuilder().Sphere(kZero, Vec3(0.5f), 20).Build(); });
const MeshGenerator cylinder("cylinder", [] { return MakeColumn(0.5f); });
const MeshGenerator cone("cone", [] { return MakeColumn(0); });

}  // namespace

MeshGenerator::MeshGenerator(std::string_view name, Function make) { Generators().emplace(name, std::move(make)); }

// A recipe with arguments yields nothing here, since the function has no way to heed them.
MeshGenerator::MeshGenerator(std::string_view name, std::function<std::shared_ptr<Mesh>()> make)
    : MeshGenerator(name, [make](std::string_view arguments) { return arguments.empty() ? make() : nullptr; }) {}

std::shared_ptr<Mesh> Mesh::Load(std::string_view recipe) {
  // Keyed by the whole recipe, so "house 3 2" and "house 3 1" are separate meshes. An empty result
  // is kept too, and that recipe is not tried again; an unknown generator name is not recorded.
  static std::map<std::string, std::shared_ptr<Mesh>, std::less<>> made;
  if (const auto known = made.find(recipe); known != made.end()) return known->second;

  const std::string_view name = recipe.substr(0, recipe.find(' '));
  const auto generator = Generators().find(name);
  if (generator == Generators().end()) return nullptr;
  // Skips the name and one space: "house 3 2" passes on "3 2". For a bare "quad" the `min` holds
  // the start at 4, as `substr` throws beyond the end.
  std::shared_ptr<Mesh> mesh = generator->second(recipe.substr(std::min(name.size() + 1, recipe.size())));
  if (mesh && mesh->name.empty()) mesh->name = recipe;
  made.emplace(recipe, mesh);
  return mesh;
}

std::vector<int>& Mesh::Triangles(int submesh) {
  // Growing the list can move the sub-meshes, so a reference from an earlier call may no longer be
  // used after this one adds to it.
  if (submesh >= int(submeshes.size())) submeshes.resize(submesh + 1);
  return submeshes[submesh];
}

int Mesh::TriangleCount() const {
  size_t indices = 0;
  for (const std::vector<int>& triangles : submeshes) indices += triangles.size();
  return int(indices / 3);
}

// Follows the chain of coarser meshes until one has no successor or its own `coarseDistance` lies
// beyond the distance.
const Mesh& Mesh::AtDistance(float distance) const {
  return coarse && distance >= coarseDistance ? coarse->AtDistance(distance) : *this;
}

void Mesh::Clear() {
  vertices.clear();
  normals.clear();
  uv.clear();
  uv2.clear();
  colors.clear();
  tangents.clear();
  submeshes.clear();
  coarse.reset();
  Apply();
}

void Mesh::RecalculateNormals() {
  normals.assign(vertices.size(), kZero);
  for (const std::vector<int>& triangles : submeshes) {
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
      const Vec3 a = vertices.at(triangles[i]);
      // The cross product is twice as long as the triangle's area, so summing it unnormalized
      // gives large triangles more say. Vertices without any area get `kUp` below.
      const Vec3 area = glm::cross(vertices.at(triangles[i + 1]) - a, vertices.at(triangles[i + 2]) - a);
      for (size_t corner = i; corner < i + 3; ++corner) normals[triangles[corner]] += area;
    }
  }
  for (Vec3& normal : normals) normal = glm::dot(normal, normal) > 0 ? glm::normalize(normal) : kUp;
  gpu.stale = true;
}

void Mesh::Apply() {
  bounds = vertices.empty() ? Bounds{} : Bounds{vertices[0], vertices[0]};
  for (const Vec3& vertex : vertices) bounds = {glm::min(bounds.min, vertex), glm::max(bounds.max, vertex)};
  for (std::vector<int>& triangles : submeshes) {
    // A negative index turns into a huge `size_t` and fails this test as well. One bad index costs
    // the whole sub-mesh its triangles.
    if (std::ranges::all_of(triangles, [&](int index) { return size_t(index) < vertices.size(); })) continue;
    Log::Error("Mesh \"{}\" has a triangle outside its {} vertices", name, vertices.size());
    triangles.clear();
  }
  gpu.stale = true;
}
