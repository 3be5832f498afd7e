#include "store/offers/PortOffers.h"

Task CheckAddItemsFromPromoSku() {
  // TODO
  co_return;
}

Task ShowOfferWallPromotion() {
  // TODO
  co_return;
}
