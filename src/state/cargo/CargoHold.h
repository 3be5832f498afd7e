#pragma once

#include "engine/Engine.h"
#include "state/cargo/eCargo.h"

class FieldWriter;

/// The goods in a ship, a warehouse or a town's shop, against a capacity in weight units. Goods that belong to a job
/// or a pickup are counted apart: they weigh the same, leave first and are not saved. A hold can show itself as a grid
/// of buttons for the harbour and boarding screens.
class CargoHold {
public:
  int shipGuns = 5;  ///< Sizes the ammunition of the fills.
  int size = 0;
  std::array<int, kCargoKinds> hold{};
  std::array<int, kCargoKinds> missionHold{};
  std::array<bool, kCargoKinds> merchantAuto{};  ///< The base's merchants sell this good instead of storing it.
  bool shop = false;
  Ref<Object> display;  ///< The open grid.

  /// Where the shop was last stocked; it is stocked anew only elsewhere.
  int lastArea = -1;

  void Init(int capacity);
  void Copy(const CargoHold& other);
  /// As Copy, but leaves the mission goods behind.
  void CopyCargoFromMultiplayer(const CargoHold& other);
  void SetGuns(int guns) { shipGuns = guns; }
  int GetSize() const { return size; }
  void SetSize(int capacity) { size = capacity; }
  void ExpandBy(int amount) { size += amount; }

  // ---- Amounts ----

  int GetHold(eCargo type) const { return hold[Slot(type)]; }
  void SetHold(eCargo type, int amount) { hold[Slot(type)] = amount; }
  int GetMissionHold(eCargo type) const { return missionHold[Slot(type)]; }
  void SetMissionHold(eCargo type, int amount) { missionHold[Slot(type)] = amount; }
  bool GetMerchantAuto(eCargo type) const { return merchantAuto[Slot(type)]; }
  void SetMerchantAuto(eCargo type, bool on) { merchantAuto[Slot(type)] = on; }
  /// Mission goods included.
  int GetCount(eCargo type) const;
  int GetTotalWeight() const;
  /// Negative when the hold has shrunk under its cargo.
  int GetFreeSpace() const { return size - GetTotalWeight(); }
  int GetFreeSpaceFor(eCargo type) const;
  int GetTotalSellCargoValue() const;
  std::string CargoText() const;

  /// Returns the part that did not fit. A negative amount removes, mission goods first.
  int Add(eCargo type, int amount);
  int AddToMission(eCargo type, int amount);
  void Clear();
  void ClearCargo(eCargo type);

  // ---- Loads of generated ships, and the shop's stock ----

  void FillMilitary();
  void FillMerchant();
  void FillEscortedMerchant();
  void FillTaxShip();
  void FillWhalerCargo();
  void FillFloatingCargo();
  void StartShop();

  // ---- The grid: two rows of seven, 1.5 by 1.7 units apart, with the first button's centre at `pos` ----

  /// A pressed button calls `callFun` on `callGO` with the good's number as an int.
  Object* Show(Vec3 pos, Object* callGO, const std::string& callFun, bool inShop, bool configAutoMerchant = false);
  Object* ResetButtons(bool inShop = false);
  /// Refreshes the open grid with the prices that the player would pay.
  void ResetShopButtons();
  void Hide();

  // ---- Save form ----

  std::string GetSaveString() const;
  /// A malformed hold leaves the reader failed.
  void LoadFromStringTable(FieldReader& parts);
  /// The goods for which the saved hold has no room.
  void SaveLaterGoods(FieldWriter& parts) const;
  void LoadLaterGoods(FieldReader& parts);

private:
  static size_t Slot(eCargo type) { return static_cast<size_t>(type); }

  std::array<Ref<Object>, kCargoKinds> buttons;
  Vec3 buttonPos{};
  Ref<Object> buttonGO;
  std::string buttonFun;
};
