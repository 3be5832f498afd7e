#pragma once

#include "engine/Engine.h"
#include "ships/rigging/RigMarks.h"

class Ship;

/// A yard or boom that swings about its mast until it stands across the wind or meets its limit.
class Yard : public Component {
public:
  SailType sailType = SailType::none;
  float speed = 1;      ///< Degrees a second with the wind along the spar.
  float maxAngle = 30;  ///< Degrees.
  float turn = 0;       ///< The local yaw.

  float GetMaxAngle() const { return maxAngle; }

private:
  void Start() override { StartTask(StartYielded()); }
  void Update() override;
  Task StartYielded();
  bool IsSquare() const { return sailType == SailType::square || sailType == SailType::trapez; }
  bool IsBoom() const;

  Vec3 restAngles;
};

/// Shifts a turning yard sideways, so that it stays clear of its mast.
class YardCorrectPos : public Component {
public:
  float dxplus = 1.3f;  ///< Metres at a full turn to starboard.
  float dxminus = 2;    ///< Metres at a full turn to port.

private:
  void Start() override;
  void LateUpdate() override;

  Vec3 posOrg;
  Ref<Ship> ship;
  Ref<Yard> yard;
};

/// A marker that logs when a rig comes to life, for tracing the order of its first frames.
class RigPivot : public Component {
  void OnCreated() override { Log::Info("RigPivot created: {}", object->name); }
  void Start() override { Log::Info("RigPivot started: {}", object->name); }
};
