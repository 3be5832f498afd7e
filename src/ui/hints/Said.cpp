/*
 * Remembers what was said, by scene in memory and across runs in preferences.
 */
#include "ui/hints/Said.h"

#include "engine/services/Prefs.h"
#include "ui/hints/Message.h"

bool Said::Before(std::string_view what, float seconds) {
  static std::map<std::string, double, std::less<>> moments;
  static Ref<Message> scene;
  // Another Message instance means another scene, so the old moments are dropped.
  if (scene != Message::inst) moments.clear();
  scene = Message::inst;
  const auto last = moments.find(what);
  if (last != moments.end() && Time::Now() < last->second + seconds) return true;
  // Only a "no" stamps the time, so asking again does not prolong the wait.
  moments.insert_or_assign(std::string(what), Time::Now());
  return false;
}

bool Said::ForGood(std::string_view key, int times) { return Prefs::GetInt(key) >= times; }

void Said::Note(std::string_view key) {
  Prefs::SetInt(key, Prefs::GetInt(key) + 1);
  Prefs::Save();
}
