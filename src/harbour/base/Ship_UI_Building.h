#pragma once

#include "state/bases/eBuilding.h"
#include "state/fleet/Manifest.h"

class Ship_UI_Shop;
struct GameConditionResult;

/// The window of one building of the base: what it does, and the buttons that raise, improve and pull it down.
class Ship_UI_Building : public Component {
public:
  Ref<Text> bName, bDescr, bPrice, bLevel, buttonText;
  Ref<Object> picture;
  Ref<Object> button, buttonDemolish;
  Ref<Object> hideWindow;  ///< The board, which makes way for this window.
  Ref<Object> windowShopPremium, buttonOpenShop;
  Ref<Ship_UI_Shop> windowShopCargo;
  Ref<Object> goldValue, rubyValue;

  /// Opens the window; `bm` is null for a building that does not stand yet.
  void InitInt(eBuilding btype, ManifestPtr bm);
  static std::string BuildingDescription(eBuilding type, const Manifest* m);
  static bool HasPrerequisite(eBuilding type);

  void OnBuild();
  void OnDemolish();
  void OnDemolishConfirmMsg(bool result);
  /// Back to the board.
  void Close();

  bool CanShowSwitchToConfigAutoMerchant() const;
  void GameCondition_CanShowSwitchToConfigAutoMerchant(GameConditionResult& condition);
  void OnSwitchToConfigAutoMerchant();

private:
  void ShowPrice();
  bool CanPay() const;
  void FinishWorks();

  eBuilding type = eBuilding::Warehouse;
  ManifestPtr m;
  int price = 0;  ///< Of the main button, in gold or rubies; 0 when there is nothing to buy.
};
