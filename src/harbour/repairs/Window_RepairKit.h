#pragma once

#include "engine/Engine.h"

class Ship;
enum class eVideoRewardType;

/// Repairs at sea. A kit mends everything; a captain who knows the crafts can also turn a unit of wood, sailcloth or a
/// spare gun from the hold into a small repair. A match allows each kind only so many times.
class Window_RepairKit : public Component {
public:
  /// A count and a line each for wood, sailcloth, guns and kits.
  std::array<Ref<Text>, 8> text;

  void RepairHull();
  void RepairSail();
  void MountCannon();
  /// With a kit, or without one for a video.
  void RepairNow();

private:
  void OnEnabled() override { ShowText(); }
  /// In a match the fight goes on meanwhile, and changes what can be mended.
  void Update() override;
  void ShowText();
  void ShowKits();
  void DoFullRepair();
  void OnResultFreeRepairForVideoAd(bool yes);
  void RewardVideoAdFinishedCallback(bool completed, eVideoRewardType type, int param1, int param2);

  Ref<Ship> ship;
};
