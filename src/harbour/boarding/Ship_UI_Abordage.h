#pragma once

class CargoHelper;
class CargoHold;
class Manifest;
class Ship;
using ManifestPtr = std::shared_ptr<Manifest>;

/// Going aboard whatever lies alongside: a consort, a ship that has struck, or floating cargo. It watches for such a
/// ship, offers the board button, and opens the panel on which goods, guns and hands change ships. A prize becomes
/// the player's as soon as she has hands enough to sail. There is no boarding in a match.
class Ship_UI_Abordage : public Component {
public:
  static inline Ref<Ship_UI_Abordage> instance;
  static inline bool abordage = false;       ///< The panel is open.
  static inline bool buttonVisible = false;  ///< The board button shows.

  Ref<Object> floatingCargoButton, circle, mainScreen, abordageScreen;
  Ref<Text> title;
  /// 1 is the player's ship, 2 the other. The parent of a figure is hidden with it.
  Ref<Text> name1, weight1, crew1, cannon1, name2, weight2, crew2, cannon2;
  Ref<Renderer> bkg1, bkg2;
  Ref<Object> cargo1, cargo2;
  Ref<Object> takeAllButton, captureShipButton, noCaptureShipButton, castOffButton;
  Ref<Text> prizeNote;  ///< Why she cannot be his, or will have to stay in port. It takes the place of `hint`.
  Ref<Object> hint;
  Ref<Object> arrowDown, arrowUp;
  Ref<Object> noSpaceWondow;
  Ref<CargoHelper> helper;
  std::shared_ptr<Material> matShip, matEnemy, matCargo;

  /// Whether `ship` is the one being boarded.
  bool IsAShip(const Ship* ship) const;

  // Opening and closing.

  void Abordage();
  /// Refused while the player has no ship here: he must first man one.
  void EndAbordage();
  void EndAbordageNow();

  // Choosing what to move. 1 and Put give, 2 and Get take.

  void AbordageMoveCrew1();
  void AbordageMoveCrew2() { PickCrew(false); }
  void AbordageMoveCannon1();
  void AbordageMoveCannon2() { PickCannons(false); }
  void PutCargo(int i) { PickCargo(i, true); }
  void GetCargo(int i) { PickCargo(i, false); }
  void CargoHelperEnd(int amount);

  void AbordageTakeAll();
  /// Whether the player can spare the hands that the other ship lacks.
  bool CanCaptureShip() const;
  void AbordageCaptureShip();

private:
  void OnCreated() override;
  void Update() override;
  void OnDestroyed() override;

  void LookForTarget();
  void ShowBoardButton(bool show);
  bool HasBothShips() const { return myShip && aShip; }
  bool IsFloatingCargo() const;
  int Hands() const;  ///< Of both ships.
  /// The player's last ship has struck while the panel was open, and the hands left can man neither of the two.
  bool IsStranded() const;
  void FreeSlaves();
  void SearchForTreasureMap();

  bool BeginMove(int kind, bool giving);
  /// In the line between the decks, which leaves nothing to close. It stands until the next click.
  void Refuse(std::string_view reasonKey) const;
  void PickCrew(bool giving);
  void PickCannons(bool giving);
  void PickCargo(int kind, bool giving);
  void MoveCargo(CargoHold& giver, CargoHold& taker, int amount);
  void MoveCannon(Manifest& m1, Manifest& m2, int amount);
  void MoveCrew(Manifest& m1, Manifest& m2, int amount);

  void ShowHolds();
  void HideHolds();
  std::string DoubtsAboutPrize() const;
  void UpdateButtons();
  void UpdateText();

  Ref<Ship> aShip, myShip;
  double time = 0;  ///< Of the next search.
  Ref<Object> myShipHold, aShipHold;
  int handsShown = 0;
  /// The move in hand: an eCargo, or a negative mark for crew or mounted guns.
  int cargoType = 0;
  ManifestPtr from, to;
};
