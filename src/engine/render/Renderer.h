#pragma once

#include <optional>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

template <class T>
struct Describe;

/// Shows a mesh at its object, with one material for each sub-mesh. `Enable(false)` hides it.
///
///     <Renderer mesh="barrel" material="lit/glossy" color="oak" texture="wood/planks" tiling="2 1"/>
///     <Renderer mesh="quad" material="ui/bar" set="_progress: 0.5; _ColorEmpty: ink 0.3"/>
///     <Renderer icon="anchor" color="brass"/>
///
/// Without a material a quad gets "ui" and any other mesh "lit". An icon or texture without a mesh gets a quad.
class Renderer : public Component {
public:
  std::shared_ptr<Mesh> mesh;
  /// Not drawn when farther than this from the camera; 0 for no limit.
  float cullDistance = 0;
  /// Within a material's queue a higher order is drawn later, whatever the distance.
  int order = 0;

  /// The material as it is, for reading: changing it changes every renderer that shares it.
  const std::shared_ptr<Material>& SharedMaterial(int slot = 0) const;
  /// A copy that belongs to this renderer, made on first use. Change this one.
  const std::shared_ptr<Material>& OwnMaterial(int slot = 0);
  /// Shares the material. An empty one leaves the sub-mesh undrawn.
  void SetMaterial(std::shared_ptr<Material> material, int slot = 0);
  /// At least 1.
  int MaterialCount() const;
  std::vector<std::shared_ptr<Material>> SharedMaterials() const;
  void SetMaterials(const std::vector<std::shared_ptr<Material>>& materials);

  /// Shows an icon of the icon set, by name, in the material's colour.
  void SetIcon(std::string_view name);

  /// Both are right at once after any change, also while hidden.
  virtual Bounds LocalBounds() const;
  virtual Bounds WorldBounds() const;

  /// Those that are enabled on active objects, in no particular order.
  static const std::vector<Renderer*>& All();
  void Verify() const override;

protected:
  /// What to draw for a camera at `eye`, or null.
  virtual const Mesh* Geometry(const Mat4& eye, float distance);
  virtual bool IsInWorldSpace() const { return false; }
  virtual const char* DefaultMaterial() const;

  void OnEnabled() override;
  void OnDisabled() override;

private:
  friend struct Describe<Renderer>;
  friend class DrawList;

  /// Copying a slot copies a material that is the renderer's own.
  struct Slot {
    Slot() = default;
    explicit Slot(std::shared_ptr<Material> shared) : material(std::move(shared)) {}
    Slot(const Slot& other) { *this = other; }
    Slot(Slot&&) = default;
    Slot& operator=(const Slot& other);
    static std::optional<Slot> Parse(std::string_view name);

    std::shared_ptr<Material> material;
    bool own = false;
  };

  /// What content wrote on top of the material. It waits here until all attributes are in.
  struct Touches {
    std::optional<Color> color;
    std::shared_ptr<Texture> texture;
    std::string icon;
    std::optional<Vec2> tiling;
    std::optional<Vec2> offset;
    std::string set;
  };

  void Settle() const;
  void ApplyTouches();

  static inline uint64_t made = 0;

  std::vector<Slot> slots;
  Touches touches;
  bool settled = false;
  /// Decides between things at one depth: the later made lies on top.
  uint64_t serial = made++;
  size_t listIndex = 0;
};
