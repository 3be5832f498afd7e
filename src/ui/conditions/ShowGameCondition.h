#pragma once

#include "engine/Engine.h"
#include "ui/conditions/Concealment.h"

enum class eTask : int;

/// Shows a button, panel or marker only where and when it is of use. An object in the wrong place or
/// mode is destroyed; one that fails another condition is hidden until it passes.
class ShowGameCondition : public Component {
public:
  // Place and mode. At least one of the first three must be set.

  bool showInBase = false;
  bool showInTown = false;
  bool showInMission = false;
  bool deleteInOpenWorld = false;
  bool showOnlyInMultiplayer = false;
  bool notShowInMultiplayer = false;

  // The other conditions.

  bool showOnlyIfShipyardAvailable = false;
  bool showOnlyIfWarehouseAvailable = false;
  bool showOnlyIfMoreShipsAvailable = false;
  bool showOnlyIfMoreManifestsAvailable = false;
  bool showOnlyIfDamagedCurrentShip = false;
  bool showOnlyIfHaveShip = false;
  /// Asked with a `GameConditionResult`.
  Ref<Object> showOnlyIfCallbackObject;
  std::string showOnlyIfCallbackFunction;
  std::string showOnlyIfCallbackParam;
  bool notShowIfMultiplayerObserver = false;
  bool showOnlyIfKeyboardAvailable = false;
  bool notShowIfKeyboardAvailable = false;
  eTask showIfTaskGreaterOrEqual{};

  float checkDelaySec = 0;
  bool destroyForAllConditions = false;

  void UpdateShow(bool atCreation);
  void UpdateShowCondition() { UpdateShow(false); }
  void OnPrepareScreenshot();
  void EnableCollidersAndRenderers(bool enable) { concealment.SetShown(*object, enable); }
  bool IsShown() const { return concealment.IsShown(); }

  void Verify() const override;

private:
  void OnCreated() override;
  void Start() override;
  void OnEnabled() override;
  void Update() override;

  bool BelongsHere() const;
  bool ConditionsHold() const;
  bool CanChange() const;
  bool CheckShowOnlyIfCallback() const;
  static bool IsDamagedCurrentShip();

  Concealment concealment;
  double lastCheckTime = 0;
  bool firstCheck = true;
};
