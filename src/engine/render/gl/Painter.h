#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/gl/GpuMesh.h"
#include "engine/render/gl/Shader.h"
#include "engine/render/gl/View.h"

/// Issues the draw calls of one pass, into whatever is bound for drawing.
class Painter {
public:
  /// Counts up until the next frame resets it.
  static inline Graphics::Statistics statistics;

  explicit Painter(const View& view);

  void Clear(std::optional<Color> color, bool depth);
  /// Nothing is drawn outside these pixels until the next call.
  void SetClip(const std::optional<Rect>& pixels);
  void Draw(const Mesh& mesh, int submesh, const Material& material, const Mat4& model);
  /// For vertices that are in the world already, with the material's colour and tiling worked in.
  void DrawBatch(const GpuMesh& mesh, GpuMesh::Range range, const Material& material);

  /// Equal for two materials exactly when `DrawBatch` would treat them alike.
  static uint64_t BatchKey(const Material& material, const Shader::Program& program);

private:
  void Submit(const GpuMesh& mesh, std::span<const GpuMesh::Range> ranges, const Material& material, const Mat4& model,
              bool batched);
  std::vector<GpuMesh::Range> SeenSides(const std::vector<MeshSide>& sides, const Mat4& model) const;
  void SetState(const Material& material, bool mirrored) const;
  void SetMatrices(Shader::Program& program, const Mat4& model) const;
  void SetValues(Shader::Program& program, const Material& material, bool batched) const;
  void BindTextures(const Shader::Program& program, const Material& material) const;

  static inline uint64_t passes = 0;

  const View& view;
  uint64_t pass = ++passes;
};
