#pragma once

#include "engine/Engine.h"

class Manifest;
class Ship;
struct GameConditionResult;

/// A plate with a ship's hull, crew and sails as five bars, her flag and a few lines of text. It follows the
/// controlled ship, the enemy of the moment, or whatever ship or fleet item it is given.
class Ship_HP_bar : public Component {
public:
  bool playerShip = false;
  bool enemyShip = false;
  /// Right and left hull, crew, front and back sails.
  Ref<Renderer> barR, barL, barC, barS, barSB;
  Ref<Renderer> flag, luneta;  ///< Optional.
  Ref<Text> text;              ///< Optional.
  Ref<Object> spyglass;        ///< Its button. One who only watches has no deck to stand on.
  Ref<Object> badge;           ///< Takes the flag's place where everyone sails for himself.
  Ref<Object> captionBacking;  ///< Lies behind the text while the plate is hidden.
  Ref<Ship> ship;

  void SetShip(Ship* s);
  Ship* GetShip() const { return ship; }
  /// Shows the item's figures as they are now; null empties the plate.
  void SetShipManifest(const Manifest* m);

  /// Parameter "1" asks whether the ping line is shown, "0" whether it is not.
  void GameCondition_CanShowPlatePing(GameConditionResult& condition);
  void OnPrepareScreenshot() { Refresh(); }

private:
  void OnCreated() override;
  void Start() override;
  void Update() override;
  void Refresh();
  void RefreshBars();
  void RefreshText();
  void ShowBars(bool on);
  void SetBars(const Manifest& m);
  std::string PlayerLines();

  Ref<Renderer> r;
  bool showsManifest = false;
  float hpR = -1, hpL = -1, hpC = -1, hpS = -1, hpSB = -1;  ///< As last given to the bars.
  double time = 0;                                          ///< Of the next refresh.
  int multiplayerPingIngameDisplayHigh = 0;                 ///< Milliseconds.
  double multiplayerHighPingTime = -10;
};
