#pragma once

#include "engine/Engine.h"
#include "ships/rigging/RigMarks.h"
#include "state/fleet/eUpgrade.h"

class RigBuilder;

/// One marked part of a ship's rigging: a section of mast, a yard, a sail, a flag. It reports to the
/// `RigBuilder` above it and then hangs itself from the part that carries it.
class RigElement : public Component {
public:
  RigSegment segment = RigSegment::bow;
  RigLevel level = RigLevel::deck;
  RigType type = RigType::mast;
  SailType sailType = SailType::none;
  std::vector<Ref<Object>> hook;  ///< By `RopeHook`; may be short, and entries may be empty.
  float girth = 0;                ///< The radius at which ropes are made fast to a mast, in metres.
  /// The part exists only on a ship that has this upgrade.
  eUpgrade upgrade = eUpgrade::none;
  Ref<RigBuilder> rb;

  bool IsParentOf(const RigElement& other) const;
  bool IsEqual(RigSegment s, RigLevel l, RigType t, SailType sail) const;
  bool IsEqualHook(RigSegment s, RigLevel l, RigType t, RopeHook h) const;
  Object* GetHook(RopeHook which) const;
  /// The object's name in the model, whether or not the element has been created and renamed yet.
  const std::string& GetOrgName() const { return orgName.empty() ? object->name : orgName; }

private:
  void OnCreated() override { orgName = object->name; }
  void Start() override { StartTask(StartYielded()); }
  Task StartYielded();
  bool IsFitted() const;
  bool Moves() const;

  std::string orgName;
};
