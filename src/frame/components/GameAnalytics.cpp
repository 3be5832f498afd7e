/*
 * Keeps the analytics switch in the preferences and at most one lasting component, which exists
 * only if analytics were on at its creation.
 */
#include "frame/components/GameAnalytics.h"

#include "engine/services/Prefs.h"

COMPONENT(GameAnalytics);

namespace {

constexpr std::string_view kDisabledKey = "GoogleAnalyticsDisabled";

}  // namespace

void GameAnalytics::OnCreated() {
  analyticsEnabled = AreEnabledAnalytics();
  if (instance || !analyticsEnabled) {
    object->Destroy();
    return;
  }
  instance = this;
  object->KeepAcrossScenes();
}

void GameAnalytics::Start() { startTime = Time::Now(); }

bool GameAnalytics::AreEnabledAnalytics() { return Prefs::GetInt(kDisabledKey) == 0; }

void GameAnalytics::EnableAnalytics(bool enable) {
  // Stored inverted: 1 means off. Without an instance only the preference changes.
  Prefs::SetInt(kDisabledKey, enable ? 0 : 1);
  Prefs::Save();
  if (instance) instance->analyticsEnabled = enable;
}
