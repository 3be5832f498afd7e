#pragma once

#include "engine/Engine.h"

/// A straight line of cordage between two hooks.
struct Rope {
  Ref<Object> fromT, toT;
  float width = 0;
  float fromGirth = 0, toGirth = 0;  ///< Of the masts that it is made fast to.
};

/// Draws all the ropes of a ship as two meshes: the standing rigging, built once, and the running
/// rigging, which follows the yards and sails from frame to frame.
class RopesBuilder : public Component {
public:
  Ref<Object> ropePrefab;
  std::vector<Rope> ropesStatic, ropesDynamic;
  Ref<Renderer> readyRopesStatic, readyRopesDynamic;

  void RegisterStart();
  void AddRope(Object& from, Object& to, float width, bool dynamic);
  void RegisterEnd();

private:
  void LateUpdate() override;
  Renderer* CreateRopeObject();
  void Compute(const std::vector<Rope>& ropes, Renderer& target) const;

  bool isReady = false;
};
