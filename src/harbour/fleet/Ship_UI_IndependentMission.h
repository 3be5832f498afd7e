#pragma once

#include "engine/Engine.h"
#include "state/fleet/IndependentMissionShip.h"

/// Sends the selected ship away to trade or plunder on her own, after telling what she would earn.
class Ship_UI_IndependentMission : public Component {
public:
  Ref<Object> infoWindow;
  Ref<Text> infoText;

  void OnSendToSafeTrade() { OnSendTo(eIndependentMissionType::safeTrade); }
  void OnSendToRiskyTrade() { OnSendTo(eIndependentMissionType::riskyTrade); }
  void OnSendToPiracy() { OnSendTo(eIndependentMissionType::piracy); }
  void OnShowSafeTradeInfo() { OnShowInfo(eIndependentMissionType::safeTrade); }
  void OnShowRiskyTradeInfo() { OnShowInfo(eIndependentMissionType::riskyTrade); }
  void OnShowPiracyInfo() { OnShowInfo(eIndependentMissionType::piracy); }

private:
  void OnEnabled() override { infoWindow->SetActive(false); }
  void OnSendTo(eIndependentMissionType type);
  void OnShowInfo(eIndependentMissionType type);
};
