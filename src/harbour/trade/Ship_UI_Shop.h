#pragma once

#include "harbour/trade/AmountPicker.h"
#include "state/fleet/Manifest.h"

struct GameConditionResult;

/// The cargo shop: one of the player's holds beside the stock of the town or base. In a base with a merchant guild it
/// also marks which of the warehouse's goods the guild sells, and before a match it signs on sailors.
class Ship_UI_Shop : public AmountPicker {
public:
  ManifestPtr m1;  ///< The player's side; null when he has no hold here.
  ManifestPtr m2;  ///< The shop's side, which belongs to the visit, so that the stock remembers the last deals.

  // Trading. The grids call the first two with a good's number.

  void BuyCargo(int type);
  void SellCargo(int type);
  void ProceedBuy();
  void ProceedSell();
  void NextManifest();
  void PrevManifest();

  // The guild's marks.

  void OnSwitchToConfigAutoMerchant();
  void OnSwitchBackFromConfigAutoMerchant();
  /// To be called in the frame in which the screen is shown.
  void OpenWarehouseConfigAutoMerchantAfterShow() { openWarehouseConfigAutoMerchant = true; }
  void GameCondition_CanShowSwitchToConfigAutoMerchant(GameConditionResult& condition);
  void GameCondition_CanShowSwitchBackFromConfigAutoMerchant(GameConditionResult& condition);

  // Before a match.

  void OnAddCrew1() { OnAddCrew(CrewOffer(0)); }
  void OnAddCrew10() { OnAddCrew(CrewOffer(1)); }
  void OnAddCrew100() { OnAddCrew(CrewOffer(2)); }
  void OnAddCrew(int i);
  void OnCloseInMultiplayer();

  void OnShowNoGiftGiverInfoWindow();

  std::vector<Ref<Object>> nextButton, cargoButton;
  Ref<Text> shipName, weightText;
  Ref<Renderer> ramka;
  std::shared_ptr<Material> matShip, matWarehouse;
  Ref<Object> cargo1, cargo2;
  Ref<Object> noSpaceWondow, noShopText;
  Ref<Text> sliderWeightText, goldText, description;
  /// The picker's sell button, its buy button and its icon.
  std::array<Ref<Object>, 3> button;
  Ref<Text> multiCrewCount;
  std::array<Ref<Text>, 3> multiCrewAddText;

private:
  void OnEnabled() override;
  void OnDisabled() override;
  std::string PickedName() const override;
  void ShowPickedFigures() override;

  Task Open();
  void ShowStock();
  void ShowHold();
  void ShowCaption();
  void SwitchTo(ManifestPtr item);
  void StartDeal(eCargo good, bool selling);
  void SettleDeal(int unitsGained, int value);
  bool CanConfigAutoMerchant() const;
  /// The sailors that the first, second or third hire button stands for.
  int CrewOffer(size_t step) const;
  void ShowCrew();

  eCargo cargoType = eCargo::ball;
  bool moveDown = true;      ///< Selling.
  int transactionValue = 0;  ///< Gold that has changed hands in a town since the screen was shown.
  bool madeTransaction = false;
  bool isShop = false;
  bool configAutoMerchantMode = false;
  bool openWarehouseConfigAutoMerchant = false;
};
