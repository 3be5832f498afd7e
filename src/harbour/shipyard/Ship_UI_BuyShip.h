#pragma once

#include "engine/Engine.h"

class Manifest;
using ManifestPtr = std::shared_ptr<Manifest>;

/// A town's ship dealer, with two merchantmen and a warship. The town's number seeds the choice, so he has the same
/// three on every visit.
class Ship_UI_BuyShip : public Component {
public:
  static constexpr size_t kOffers = 3;
  using Column = std::array<Ref<Text>, kOffers>;

  std::array<Ref<Object>, kOffers> shipSlot, buttonBuy;
  std::array<Ref<Renderer>, kOffers> picture;
  Column textName, textType, textHull, textSails, textCrew, textCargo, textSpeed, textSpeed2, textDeadAngle,
      textCannons, textBroadside, textPrice;
  Ref<Text> textFleet;
  Ref<Object> buttonClose;
  Ref<Object> buttonOpenWindow;  ///< Goes when he is sold out.

  void OnBuyShip(int idx);

private:
  void OnEnabled() override;
  void GenerateShips();
  void UpdateDescriptions();

  std::array<ManifestPtr, kOffers> m;  ///< Null once sold.
  int lastArea = -1;                   ///< For which the offers were made.
};

/// Removes the dealer's button wherever there is no dealer: in small towns, in bases and at sea.
class BuyShipButton : public Component {
  void OnCreated() override;
  void Update() override;

  double time = 0;  ///< When the scene has settled where it is.
};
