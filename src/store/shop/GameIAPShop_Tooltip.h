#pragma once

#include "engine/Engine.h"

/// Now and then, blinks a note that there is free gold to be had.
class GameIAPShop_Tooltip : public Component {
public:
  Ref<Object> freeGoldTooltipItem;
  Ref<Object> saleInfo;  ///< Stays hidden: there are no sales.
  float startShowTooltipDelaySec = 5;
  float showTooltipTimeSec = 15;
  float blinkTooltipOnTimeSec = 0.8f;
  float blinkTooltipOffTimeSec = 0.5f;
  float nextShowTooltipTimeSec = 300;

private:
  void OnCreated() override;
  void Update() override;
  void OnDisabled() override;
  void NextPhase();
  void Blink();

  float delayTime = 0;  ///< Seconds to the next phase.
  float blinkTime = 0;  ///< Seconds to the next flip.
  bool isBlinking = false;
};
