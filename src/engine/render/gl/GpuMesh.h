#pragma once

#include <array>
#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/gl/GlName.h"
#include "engine/render/gl/MeshSides.h"

/// A vertex as shaders receive it.
struct GpuVertex {
  /// In the order of the members, which is that of their locations.
  static constexpr std::array kAttributeNames{"aPosition", "aNormal", "aUv", "aUv2", "aColor", "aTangent"};

  /// Appends a mesh's vertices, with neutral values for what it lacks.
  static void Append(std::vector<GpuVertex>& to, const Mesh& mesh);

  Vec3 position;
  Vec3 normal = kUp;
  Vec2 uv;
  Vec2 uv2;
  Color color = kWhite;
  Vec4 tangent{1, 0, 0, 1};
};

/// Vertices and indices on the graphics card.
class GpuMesh {
public:
  /// A run of indices.
  struct Range {
    int first = 0;
    int count = 0;
  };

  GpuMesh();
  /// The mesh's copy, brought up to date.
  static GpuMesh& Of(const Mesh& mesh);

  void Upload(const std::vector<GpuVertex>& vertices, const std::vector<int>& indices, GLenum usage);
  /// The sides of a mesh that has but one sub-mesh. The first call sorts it into them.
  const std::vector<MeshSide>& Sides(const Mesh& mesh);
  Range Submesh(int index) const { return index < int(submeshes.size()) ? submeshes[index] : Range{}; }
  void Draw(Range range) const;
  bool IsAlive() const { return vertexArray.IsAlive(); }

private:
  GlName vertexArray{GlName::vertexArray};
  GlName vertexBuffer{GlName::buffer};
  GlName indexBuffer{GlName::buffer};
  std::vector<Range> submeshes;
  std::vector<MeshSide> sides;
};
