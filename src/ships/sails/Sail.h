#pragma once

#include "engine/Engine.h"
#include "ships/rigging/RigMarks.h"

class Ship;
struct SailSymbol;

/// One sail of a ship. It furls, fills and flutters by scaling its object, takes its share of the
/// damage done to the ship's fore or aft sails, and shows the emblem painted on it.
class Sail : public Component {
public:
  SailType sailType = SailType::none;
  float mulShape = 1;    ///< The weight of the rest scale in the sail's belly.
  float mulMove = 0.3f;  ///< The weight of the flutter in it.
  bool forceBack = false;

  int back = 0;            ///< 0 among the fore sails, 1 among the aft sails.
  bool lowerSail = false;  ///< Taken in for battle.
  float priority = 1;      ///< The speed slider furls the sails whose priority is above it.
  float state = 1;         ///< From 0, shot away, to 1, whole.
  int customizingState = 0;
  bool currMaterialDamaged = false;
  const SailSymbol* currSailSymbol = nullptr;
  std::shared_ptr<Material> materialNormal;

  bool IsBack() const { return back > 0; }
  /// Returns what is left of `amount` for the next sail.
  float RepairSail(float amount);
  /// `symbol` may be null.
  void SetSailSymbol(const SailSymbol* symbol, Color color1, Color color2);
  void RestoreOriginalSailMaterial();
  /// For the repaint screen: 0 follows the ship, 1 is spread out, 2 is spread out and enlarged.
  void SetCustomizingState(int display) { customizingState = display; }
  /// The flutter of the moment, from about 0 to 2.
  float Wind() const;

private:
  static constexpr float kFurled = 0.1f;

  void OnCreated() override;
  void Start() override { StartTask(StartYielded()); }
  void Update() override;
  Task StartYielded();
  void Classify();

  float TargetFold() const;
  void Shape();
  float Belly(float restScale) const { return restScale * mulShape + mulMove * Wind(); }

  void TakeDamage();
  void ShowTorn();
  void Wear(const Material& material);
  void CopyModelEmblem();
  void ShowCondition();

  static inline std::shared_ptr<Material> materialDamaged;

  Ref<Ship> ship;
  Ref<Renderer> r;
  bool ready = false;
  Vec3 scale = kOne;
  float sail = kFurled;  ///< How far it is set.
  float fold = 0;        ///< How far the wind fills a square sail.
  float speed = 1, offset = 0;
  double checkDamageTime = 5;
  Color currSailSymbolColor1, currSailSymbolColor2;
};
