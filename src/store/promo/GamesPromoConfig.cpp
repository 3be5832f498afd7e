#include "store/promo/GamesPromoConfig.h"

COMPONENT(GamesPromoConfig);

void GamesPromoConfig::Init(std::function<std::string()>, std::function<void(bool)>,
                            std::function<std::string(std::string_view)>,
                            std::function<TwoStringArrays(std::string_view)>) {
  // TODO
}
