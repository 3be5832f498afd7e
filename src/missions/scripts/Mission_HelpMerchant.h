#pragma once

#include "engine/Engine.h"

class Ship;

/// The rescue of a merchantman from pirates. She makes off once the player is near, and must outlive the last of them.
class Mission_HelpMerchant : public Component {
  void Start() override { StartTask(Idle()); }
  Task Idle();
  void FindMerchant();
  void SendMerchantAwayIfNear();
  bool IsMerchantSafe() const;
  void Win();

  Ref<Ship> merchant;
  bool sailAway = false;  ///< She has been sent off.
};
