/*
 * Opens a configured address on a click, with a helper that supplies the address from the game
 * configuration through the SetUrl message.
 */
#include "frame/startup/MUI_click_OpenUrl.h"

#include "engine/services/Settings.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"

COMPONENT(MUI_click_OpenUrl, FIELDS(url), MESSAGES(Click, SetUrl));
COMPONENT(SetUrlFromGameConfig, FIELDS(key));

std::string MUI_click_OpenUrl::StorePage() { return Settings::Get("store_page_url"); }

void MUI_click_OpenUrl::OnCreated() {
  // A leading '#' marks a configuration key: "#forum" is replaced by the value of "forum".
  if (url.starts_with('#')) url = GameConfig::GetConfigValue(url.substr(1));
}

void MUI_click_OpenUrl::Click() {
  // An empty address or the Linux Steam build makes the click do nothing.
  if (url.empty() || (Platform::linuxStandalone && Platform::steam)) return;
  Platform::OpenUrl(url);
}

void SetUrlFromGameConfig::Start() { object->SendRequired("SetUrl", GameConfig::GetConfigValue(key)); }
