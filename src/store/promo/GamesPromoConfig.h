#pragma once

#include "engine/Engine.h"
#include "frame/config/ConfigList.h"

/// The list of the maker's other games.
class GamesPromoConfig : public Component {
public:
  static void Init(std::function<std::string()> getCurrentLanguageCodeFunc,
                   std::function<void(bool)> setNewsletterSetting,
                   std::function<std::string(std::string_view)> getConfigValue,
                   std::function<TwoStringArrays(std::string_view)> getConfigKeysAndValuesStartingWith);
};
