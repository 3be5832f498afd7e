#pragma once

#include "engine/Engine.h"

/// Joins the meshes below its object into one, with a sub-mesh for each material, and switches
/// their renderers off. An object named "x" is left out with all below it.
class MergeMesh : public Component {
public:
  bool mergeOnStart = false;
  /// Where the whole is usually seen from. Pieces far from there are merged in less detail.
  Ref<Object> viewpoint;

  void MergeMeshNow();
  /// Shows only those of the merged children that are switched on by now, which takes far less time than merging anew.
  void ShowActive();

private:
  struct Piece {
    Ref<Object> child;  ///< The one of this object's children that it belongs to.
    std::shared_ptr<Mesh> mesh;
    Mat4 placement;
    std::vector<int> submeshOfSlot;  ///< -1 for a slot without a material.
  };

  void Start() override;
  int SubmeshOf(const std::shared_ptr<Material>& material);
  void AddTR(Object& piece, const Mat4& parentPlacement, Object& child);
  std::shared_ptr<Mesh> Merge(float distance);
  std::shared_ptr<Mesh> MergeSeenFrom(Vec3 eye, float remoteness);
  std::shared_ptr<Mesh> Join(std::vector<const Mesh*> parts);
  void Triangulate(Mesh& merged, const std::vector<const Mesh*>& parts) const;

  std::vector<std::shared_ptr<Material>> materials;
  std::vector<Piece> pieces;
  /// The mesh of each piece at each level of detail, the nearest first.
  std::vector<std::vector<const Mesh*>> levels;
};
