#include "lobby/gifts/ReceiveGifts.h"

Task CheckAddPlayerGiftsFromCloud() {
  // TODO
  co_return;
}
