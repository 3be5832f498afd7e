#pragma once

#include "engine/Engine.h"
#include "harbour/shipbook/ShipBookItem.h"

class GameIAPShop;

/// The catalogue of ship types in three lists. The fleet is hidden while it is open, and the ship of the open page lies
/// in the harbour in its place. Premium ships can be bought from their pages.
class Window_ShipBook : public Component {
public:
  Ref<Text> textName;
  Ref<Object> nameBkg;  ///< Optional.
  Ref<Text> sails, hull, cargo, crew, cannons, speed, sideSpeed, deadAngle, tier, broadsideRatio;
  Ref<Object> buttonCivil, buttonMilitary, buttonPremium;
  float fadeTime = 0.5f;
  Ref<Object> hiddenFadeCloseButton;  ///< Really closes the book.

  Ref<GameIAPShop> gameIAPShop;
  Ref<Object> buyPremiumButton;
  Ref<Object> buyDescription;
  Ref<Text> buyPrice, buyText;
  /// The notice that a purchase is still under way.
  Ref<Text> itemInfoText;
  Ref<Object> itemInfoBkg;

  void OnSwitchShipsType(eShipPurpose type);
  void OnPrevShip() { TurnPage(-1); }
  void OnNextShip() { TurnPage(1); }

  void OnShowBuyDescription();
  void OnHideBuyDescription() { buyDescription->SetActive(false); }
  void OnConfirmBuy();
  /// Waits for a purchase that is under way, unless the player insists.
  void OnClose();

private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnQuitting() override { applicationIsQuiting = true; }
  void Update() override;

  const ShipBookItem* CurrentShip() const;
  void SetShipsType(eShipPurpose type, bool first);
  void TurnPage(int step);
  void ShowPage(bool first);
  Task UpdateShipInfo(bool first);
  void ShowShip(const ShipBookItem& item);
  void UpdateNameBkg();

  bool CanOfferPurchase() const;
  void PurchaseCallback(const std::string& sku);
  void CloseWindow();

  eShipPurpose currShipsType = eShipPurpose::military;
  std::vector<ShipBookItem> ships;
  std::map<eShipPurpose, int> currIndex;  ///< Each list keeps its open page.
  TaskHandle turning;
  bool applicationIsQuiting = false;
  bool closeAfterPurchase = false;
  float closeTimeout = 0;  ///< Seconds until a delayed close; 0 for none.
};
