#pragma once

#include <optional>
#include <vector>

#include "engine/render/Renderer.h"
#include "engine/render/gl/Painter.h"

/// Turns the scene's renderers into as few draw calls as will give the same picture: culls, sorts, and
/// merges small meshes that look alike. It is kept from pass to pass only for its memory.
class DrawList {
public:
  void Draw(const View& view, Painter& painter);
  bool IsAlive() const { return stream.IsAlive(); }

private:
  /// One sub-mesh of a renderer in view.
  struct Item {
    const Mesh* mesh = nullptr;
    int submesh = 0;
    const Material* material = nullptr;
    const Mat4* model = nullptr;
    int order = 0;
    /// Lower is drawn sooner.
    float rank = 0;
    uint64_t serial = 0;
    /// On the screen, in pixels; only for what is not opaque.
    Rect area;
    std::optional<Rect> clip;
    /// Items with the same key can be merged; without one it is drawn alone.
    std::optional<uint64_t> batchKey;
    /// The next item of its batch.
    const Item* next = nullptr;
  };

  struct Batch {
    Item* first = nullptr;
    Item* last = nullptr;
    GpuMesh::Range range;
  };

  void Collect(const View& view);
  void AddItems(Renderer& renderer, const Mesh& mesh, const Bounds& bounds, const View& view);
  void Sort();
  void Group();
  Batch* FindBatchFor(const Item& item);
  void Merge();
  void AppendToStream(const Item& item);

  std::vector<Item> items;
  std::vector<Item*> sorted;
  std::vector<Batch> batches;
  std::vector<GpuVertex> vertices;
  std::vector<int> indices;
  GpuMesh stream;
};
