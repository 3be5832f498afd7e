/*
 * Shows one of three tournaments, with either its ranking or its details. A step changes the
 * static `currentType` and sends a request; the reply or its failure ends in TakeTournament, which
 * stores the record and redraws through UpdateTournamentInfo. The switch between ranking and
 * details only redraws, since one record feeds both. The helpers above the methods turn the
 * server's compact prize and type fields into translated text.
 */
#include "lobby/boards/MultiplayerTournamentsScreen.h"

#include "engine/render/Text.h"
#include "frame/config/GameConfig.h"
#include "lobby/boards/LeaderboardChoice.h"
#include "lobby/menu/Choices.h"
#include "lobby/rooms/MatchTexts.h"
#include "net/web/MultiplayerWWW.h"
#include "state/fleet/ShipData.h"
#include "state/fleet/ShipDataElement.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerTournamentsScreen, BASE(RankingScreen),
          FIELDS(leaderboardTypeText, tournamentNameText, tournamentInfo, scrollPrevButton, scrollNextButton,
                 moreInfoButton, ranking),
          MESSAGES(OnNextLeaderboard, OnPrevLeaderboard, OnShowMoreInfo));

using MatchTexts::Labelled;

namespace {

// Both prefixes must be in lower case, as they are compared with a lower-cased copy of the entry.
constexpr std::string_view kPlansPrefix = "plans=";
constexpr std::string_view kRubiesPrefix = "rubins=";

/// The part of a tournament's text keys that says which one it is.
std::string Which(int type) { return type < 0 ? "Previous" : type == 0 ? "Current" : "Next"; }

/// Reads "2-5".
std::optional<std::pair<int, int>> ParsePair(std::string_view text) {
  // Text without a dash, such as "2", yields nothing, and so does a part that is not a number.
  // Parts after the second are not read.
  const std::vector<std::string> parts = Str::Split(text, '-');
  if (parts.size() < 2) return std::nullopt;
  const std::optional<int> first = Str::ParseInt(parts[0]), second = Str::ParseInt(parts[1]);
  if (!first || !second) return std::nullopt;
  return std::pair(*first, *second);
}

// One entry of a prize in words. "plans=3-2" is read as ship type 3 and the number 2 for the
// blueprint text; an unknown type or a bad number gives an empty string. An entry that is neither
// "*" nor prefixed is taken as the end of a "tName_" text key, so this case has to come last.
std::string PrizeEntry(const std::string& entry) {
  if (entry.empty()) return "";
  if (entry == "*") return Trl::Get("tCloudAnyPremiumItemName");
  if (Str::ToLower(entry).starts_with(kPlansPrefix)) {
    const auto plans = ParsePair(entry.substr(kPlansPrefix.size()));
    const ShipDataElement* type = plans ? ShipData::Find(plans->first) : nullptr;
    if (!type) return "";
    const int guns = type->GetTotalGunsCount(true, true);
    // The text may hold line breaks, but all entries of a prize share one line.
    return Str::Replace(Trl::GetFormat("tShipBlueprintsFor", plans->second, ShipData::GetTypeName(type->id), guns),
                        "\n", " ");
  }
  if (Str::ToLower(entry).starts_with(kRubiesPrefix)) {
    const std::optional<int> rubies = Str::ParseInt(entry.substr(kRubiesPrefix.size()));
    return rubies ? Labelled("tRubiesLabel", std::to_string(*rubies)) : "";
  }
  return Trl::Get("tName_" + entry);
}

std::string DateText(DateTime date) {
  // Hour and minute are padded to two digits: five past nine becomes "09:05".
  return Trl::GetFormat("tNetDateFormat", date.Day(), LeaderboardChoice::MonthName(date.Month()), date.Year(),
                        fmt::format("{:02}:{:02}", date.Hour(), date.Minute()));
}

std::string WhoTakesPart(const TournamentInfo& tournament) {
  // Types 2 and 5 give the range "2 - 5". When the minimum is not below the maximum there is one
  // type only, which may be a game mode's pseudo-tier; that one is shown by the mode's name
  // instead of its number.
  if (tournament.min_type < tournament.max_type) {
    return Labelled("tNetTournamentMinMaxTierLabel", fmt::format("{} - {}", tournament.min_type, tournament.max_type));
  }
  const std::string mode = LeaderboardChoice::ModeName(tournament.max_type);
  return mode.empty() ? Labelled("tNetTournamentOneTierLabel", std::to_string(tournament.min_type))
                      : Labelled("tNetGameTypeLabel", Trl::Get("tNetGameType_eMultiGameType" + mode));
}

std::string PrizesText(const TournamentInfo& tournament) {
  std::string lines;
  for (const std::string& prize : {tournament.prize_1, tournament.prize_2, tournament.prize_3}) {
    if (!prize.empty()) lines += "\n" + MultiplayerTournamentsScreen::ParsePrizesInfo(prize);
  }
  // The heading appears only if at least one prize is set, so a tournament without prizes adds
  // nothing, not even an empty line.
  return lines.empty() ? "" : "\n" + Trl::Get("tNetTournamentPrizesInfoLabel") + lines;
}

std::string ScoringText() {
  const int minutes = GameConfig::GetConfigValueAsInt("MultiplayerNoTournamentPointsForRecentPlayerTimeMin");
  // At zero minutes or less the line about recent opponents is left out.
  const std::string rematches = minutes > 0 ? "\n" + Trl::GetFormat("tNetTournamentAdditionalInfo2", minutes) : "";
  return "\n\n" + Trl::Get("tNetTournamentAdditionalInfo") + rematches;
}

}  // namespace

std::string MultiplayerTournamentsScreen::ParsePrizesInfo(const std::string& prize) {
  // "1-3|rubins=5;*" splits into the places "1-3" and the entries "rubins=5" and "*", and comes
  // out as "1-3. " followed by both in words, parted by a comma. A single place must also be
  // written as a pair: "1-1" gives "1. ", while a bare "1" fails ParsePair and the whole prize
  // gives nothing.
  const std::vector<std::string> parts = Str::Split(prize, '|');
  const auto places = ParsePair(parts.front());
  if (parts.size() < 2 || !places) return "";
  std::vector<std::string> entries = Str::Split(parts[1], ';');
  std::ranges::transform(entries, entries.begin(), PrizeEntry);
  const auto [first, last] = *places;
  return (first == last ? fmt::format("{}. ", first) : fmt::format("{}-{}. ", first, last)) +
         MatchTexts::Join(entries, ", ");
}

void MultiplayerTournamentsScreen::OnEnabled() {
  RequestCurrLeaderboard();
  // Draws what is held until the reply comes: the bare labels at first, or the last record when
  // the screen is opened again.
  UpdateTournamentInfo();
}

void MultiplayerTournamentsScreen::Step(int dir) {
  if (IsWaiting()) return;
  currentType = StepChoice<int>({-1, 0, 1}, currentType, dir);
  RequestCurrLeaderboard();
}

void MultiplayerTournamentsScreen::OnShowMoreInfo() {
  if (IsWaiting()) return;
  showMoreInfo = !showMoreInfo;
  UpdateTournamentInfo();
}

void MultiplayerTournamentsScreen::RequestCurrLeaderboard() {
  UI::SetKey(leaderboardTypeText, "tNetTournamentType" + Which(currentType));
  // At either end of the three the button that would lead further is hidden: the previous one at
  // -1, the next one at 1.
  SetActive(scrollPrevButton, currentType >= 0);
  SetActive(scrollNextButton, currentType <= 0);
  const auto onTournament = [this](int, const std::optional<TournamentInfo>& tournament) {
    TakeTournament(tournament);
  };
  WaitFor(
      MultiplayerWWW::GetTournamentInfo(currentType, true, onTournament, OnFailure([this] { TakeTournament({}); })));
}

void MultiplayerTournamentsScreen::TakeTournament(const std::optional<TournamentInfo>& tournament) {
  StopWaiting();
  currTournamentInfo = tournament;
  // Tells "the server has none" from "no answer yet"; in both cases `currTournamentInfo` is empty.
  // A failed request counts as an answer too, so the screen then says that there is no such
  // tournament.
  receivedCurrInfo = true;
  UpdateTournamentInfo();
}

void MultiplayerTournamentsScreen::UpdateTournamentInfo() const {
  // An empty record stands in when there is none, so the lines below can read its fields without a
  // check. Its empty ranking also clears the rows.
  const TournamentInfo tournament = currTournamentInfo.value_or(TournamentInfo());
  SetActive(ranking, !tournament.leaderboard.empty() && !showMoreInfo);
  ShowRows(tournament.leaderboard);
  SetActive(moreInfoButton, currTournamentInfo.has_value());
  UI::SetKey(moreInfoButton, showMoreInfo ? "tNetTournamentRanking" : "tNetTournamentMoreInfo");
  UI::SetText(tournamentNameText, currTournamentInfo ? '"' + Trl::Get(tournament.official_name) + '"' : "");
  UI::SetText(tournamentInfo, InfoText());
}

std::string MultiplayerTournamentsScreen::InfoText() const {
  // Without a record there are two texts: once an answer has come, a sentence that names which
  // tournament is lacking; before that, the labels alone, with no values.
  if (!currTournamentInfo) {
    if (receivedCurrInfo) return Trl::Get("tNetTournamentInfoNo" + Which(currentType) + "Tournament");
    return Trl::Get("tNetTournamentStartDateLabel") + "\n" + Trl::Get("tNetTournamentEndDateLabel") + "\n" +
           Trl::Get("tNetTournamentMinMaxTierLabel");
  }
  const TournamentInfo& tournament = *currTournamentInfo;
  const std::string facts = Labelled("tNetTournamentStartDateLabel", DateText(tournament.start_date)) + "\n" +
                            Labelled("tNetTournamentEndDateLabel", DateText(tournament.end_date)) + "\n" +
                            WhoTakesPart(tournament);
  // The scoring rules are left out for the previous tournament, where `currentType` is -1.
  return showMoreInfo ? facts + PrizesText(tournament) + (currentType >= 0 ? ScoringText() : "") : facts;
}
