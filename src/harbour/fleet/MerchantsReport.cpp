#include "harbour/fleet/MerchantsReport.h"

Task CheckInfoAboutMerchantsAuto() {
  // TODO
  co_return;
}
