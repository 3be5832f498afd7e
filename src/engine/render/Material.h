#pragma once

#include "engine/core/Enum.h"
#include "engine/render/Properties.h"

class Shader;

ENUM(BlendMode, opaque, alpha, add, multiply, premultiplied);
ENUM(CullMode, back, front, off);

/// How a surface is drawn: a shader, the values of its properties, and how it meets what is
/// behind it. Materials are defined in `content/materials/`, and are cheap to copy.
///
/// The floats "_ClipMinX", "_ClipMaxX", "_ClipMinY" and "_ClipMaxY" work with any shader: nothing
/// is drawn outside that rectangle of the world, as seen by a camera looking along z.
class Material : public Properties {
public:
  /// Lower queues are drawn first. Up to `kLastOpaqueQueue` near things come first, above it far ones.
  static constexpr int kOpaqueQueue = 2000;
  static constexpr int kLastOpaqueQueue = 2500;
  static constexpr int kTransparentQueue = 3000;

  /// A copy keeps the name.
  std::string name;
  std::shared_ptr<Shader> shader;
  int queue = kOpaqueQueue;
  BlendMode blend = BlendMode::opaque;
  CullMode cull = CullMode::back;
  bool depthTest = true;
  bool depthWrite = true;
  bool clampTextures = false;
  /// Pulls the surface towards the camera in the depth test, for decals; 1 or 2 is enough.
  float depthBias = 0;

  /// The shared material of that name, in any letter case. Empty if there is none.
  static std::shared_ptr<Material> Load(std::string_view name);
  /// Every material that content defines. Reading them logs whatever is wrong with them.
  static std::vector<std::shared_ptr<Material>> LoadAll();
  std::shared_ptr<Material> Copy() const { return std::make_shared<Material>(*this); }

  using Properties::GetColor;
  using Properties::SetColor;
  /// The main colour, "_Color"; white if it was never set.
  Color GetColor() const;
  void SetColor(Color color) { SetColor("_Color", color); }
};
