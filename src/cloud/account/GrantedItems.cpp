#include "cloud/account/GrantedItems.h"

Task CheckAddItemsFromCloud() {
  // TODO
  co_return;
}
