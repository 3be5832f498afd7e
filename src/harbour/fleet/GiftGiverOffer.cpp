/*
 * Explains in a message box what sending gifts takes, then hands the player's answer on to the
 * store.
 */
#include "harbour/fleet/GiftGiverOffer.h"

#include "sea/controller/Mission_UI.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "ui/hints/IngameUI.h"
#include "ui/text/Trl.h"

void OfferGiftGiver() {
  Mission_UI* controller = Mission_UI::Instance();
  if (!controller) return;
  const auto openStore = [controller](bool answer) {
    // The box, finding no window open, has just given the HUD back.
    IngameUI::Hide();
    Mission_UI::OfferProduct(GameIAPShop_Callbacks::prefix + "gift_giver");
    controller->ShowIAPShopCallbackB(answer);
  };
  // The task runs on the controller, which the callback captures too, so neither depends on the
  // window that called.
  controller->StartTask(controller->MessageBoxNoTranslate3(Trl::Get("tGiftGiverBuyGiftGiverInfo"), false, openStore,
                                                           false, true, false, true, true));
}
