/*
 * Prints the newspaper page from the current date: a masthead, the latest event that has a text,
 * and the cargo that is dear just now. `AddDay` moves the calendar first and then prints again.
 */
#include "missions/info/Window_News.h"

#include "engine/render/Text.h"
#include "state/Player.h"
#include "state/cargo/Cargo.h"
#include "state/story/GameDate.h"
#include "ui/UI.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"
#include "world/map/Map.h"

COMPONENT(Window_News, FIELDS(text), MESSAGES(AddDay));

namespace {

constexpr int kMastheads = 5;

std::string LatestEvent() {
  // Counts months from year 0, so that stepping back from January reaches December of the year
  // before. The search ends with January of the first year.
  for (int months = GameDate::year * 12 + GameDate::month - 1; months >= GameDate::firstYear * 12; --months) {
    const std::string key = fmt::format("tEvent_{}_{}", months / 12, months % 12 + 1);
    if (Trl::Has(key)) return Trl::Get(key);
  }
  return "";
}

}  // namespace

void Window_News::AddDay(int i) {
  // Keeps the day from falling below 0: on day 3, a step of -10 becomes -3.
  Player::AddDays(std::max(i, -Player::day));
  Print();
}

void Window_News::Print() {
  const std::string masthead = Trl::Get(fmt::format("tEventNews{}", Player::day % kMastheads));
  const std::string market =
      Trl::GetFormat("tEventExpensiveCargo", Str::ToLower(Cargo::GetName(Cargo::GetEventExpensiveCargo())));
  text->object->SetLocalScale(kOne);
  // The empty string padded to ten places sets the date apart from the masthead.
  UI::SetText(text, fmt::format("{}{:10}{} {}\n\n{}\n\n{}", masthead, "", Map::monthText[size_t(GameDate::month - 1)],
                                GameDate::year, LatestEvent(), market));
  SoundManager::Play(eSoundFX::check_out);
}
