/*
 * Lets the host set up a match and hands the finished settings to the session. The first time the
 * screen is enabled, the stored choices are read into gameConfig and into a few fields that
 * outlive a change of game type. The scroll buttons change one of these and then redraw the rows
 * and checkboxes; where the value depends on the type, FitChoicesToGameType first copies the right
 * field into gameConfig. Starting the match writes the choices back to Prefs and passes on a
 * trimmed copy, so gameConfig itself keeps settings that the present type ignores.
 */
#include "lobby/rooms/MultiplayerStartGameScreen.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "frame/config/GameConfig.h"
#include "lobby/menu/Choices.h"
#include "lobby/rooms/MatchTexts.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/UI.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerStartGameScreen, BASE(MultiplayerScreen),
          FIELDS(selectedShipRow, playersCntRow, timeLimitRow, timeLimitBRow, respawnRow, selectedShipName,
                 gameTypeValue, playersCntValue, timeLimitBValue, respawnValue, timeLimitLabel, timeLimitValue,
                 reservedCheckbox, speed2xCheckbox, clansOnlyGameCheckbox, useMortarsCheckbox,
                 clansOnlyGameCheckboxText, useMortarsCheckboxText, gameTypeInfo, shopButton),
          MESSAGES(OnScrollGameType, OnScrollPlayersCount, OnScrollTimeLimit, OnScrollRespawn, OnSwitchReservedGame,
                   OnSwitchClansOnlyGame, OnSwitchUseMortars, OnSwitch2xSpeed, OnSelectShip, OnSelectCargoShop,
                   OnStartGame));

using enum eMultiGameType;

namespace {

// Both last hours are included in the draw: the callers add 1 because the upper bound of
// Random::Range is exclusive for integers.
constexpr int kMorningHour = 8;
constexpr int kLastDaylightHour = 19;
constexpr int kLastBattleshipsHour = 10;
constexpr int kStormOneIn = 4;

int Stored(const std::string& setting, int fallback) { return Prefs::GetInt("NetConfig_" + setting, fallback); }
void Store(const std::string& setting, int value) { Prefs::SetInt("NetConfig_" + setting, value); }

int StoredChoice(const std::string& setting, const std::vector<int>& choices, int fallback) {
  return ChoiceOr(choices, Stored(setting, fallback), fallback);
}

/// Half of all matches are sure of daylight.
void DrawHourAndWeather(MultiplayerGameConfig& config) {
  // Range(0, 2) gives 0 or 1. On a 1 the hour is 8 to 19; otherwise it is 0 to 23, which falls in
  // daylight 12 times in 24. Daylight therefore comes in 1/2 + 1/4 = 3/4 of the draws.
  const bool byDay = Random::Range(0, 2) == 1;
  config.hour = byDay ? Random::Range(kMorningHour, kLastDaylightHour + 1) : Random::Range(0, 24);
  config.allowStorm = Random::Range(0, kStormOneIn) == 0;
}

/// The largest of the rising `counts` that is not above `players`, or else the smallest.
int NearestPlayersCount(const std::vector<int>& counts, int players) {
  // With counts 2, 4, 8 and 5 players, upper_bound stops at 8 and the step back gives 4; 4 players
  // stay 4, and 1 player becomes 2. The list must be sorted and must not be empty.
  const auto above = std::ranges::upper_bound(counts, players);
  return above == counts.begin() ? counts.front() : *std::prev(above);
}

}  // namespace

void MultiplayerStartGameScreen::OnCreated() {
  hideClansOnly = GameConfig::GetConfigValueAsBool("MultiplayerHideClansOnly");
}

void MultiplayerStartGameScreen::OnEnabled() {
  InitGameConfig();
  UpdateItemsFromGameConfig();
}

// The settings.

void MultiplayerStartGameScreen::InitGameConfig() {
  // Only the first opening reads the stored settings. Later ones keep what the host has set since,
  // though the hour and weather below are drawn again each time.
  if (!choicesLoaded) {
    choicesLoaded = true;
    LoadChoices();
    ChooseRememberedShip();
  }
  DrawHourAndWeather(gameConfig);

  // Name and clan may have changed on another screen.
  const std::string& name = CloudSave_UserSession::logged_player_name;
  gameConfig.localPlayerName = name.empty() ? Trl::Get("tNetDefaultPlayerName") : name;
  gameConfig.localPlayerClanId = CloudSave_UserSession::logged_clan_id;
  gameConfig.localPlayerClanTag = CloudSave_UserSession::logged_clan_tag;
}

// The game type comes first because the list of players counts depends on it, and
// FitChoicesToGameType comes last because it copies from the fields filled here.
void MultiplayerStartGameScreen::LoadChoices() {
  using Config = MultiplayerConfig;
  const auto storedType = eMultiGameType(Stored("GameType", int(Config::defaultGameType)));
  gameConfig.gameType = ChoiceOr(Config::gameTypes, storedType, Config::defaultGameType);
  const std::vector<int>& counts = Config::GetPlayersCount(gameConfig.gameType);
  gameConfig.playersCount = StoredChoice("PlayersCount", counts, counts.front());
  timeLimitNormal = StoredChoice("TimeLimit", Config::timeLimits, Config::defaultTimeLimit);
  timeLimitBattleships =
      StoredChoice("TimeLimitBattleships", Config::timeLimitsBattleships, Config::defaultTimeLimitBattleships);
  gameConfig.respawnCnt = Stored("RespawnCnt", Config::defaultRespawnCount);
  gameConfig.reservedGame = Stored("ReservedGame", false);
  lastClansOnlyGame = Stored("ClansOnlyGame", false) && !hideClansOnly;
  gameConfig.clansOnlyGame = lastClansOnlyGame && Is(eMultiGameTypePvP);
  gameConfig.useMortars = Stored("UseMortars", true);
  gameConfig.portAttackMortarsDisable = Stored("PortAttackMortarsDisable", false);
  gameConfig.speed2x = Stored("Speed2x", true);
  // A stored index may lie beyond the present list: with 3 maps, 5 becomes 2. The list must hold
  // at least one map, or the upper limit would be -1.
  lastRacingMapIndex = std::clamp(Stored("RacingMapIndex", 0), 0, int(Config::racingMaps.size()) - 1);
  lastRacingAmmoDrops = Stored("RacingAmmoDrops", false);
  lastPortAttackAmmoDrops = Stored("PortAttackAmmoDrops", true);
  FitChoicesToGameType();
}

void MultiplayerStartGameScreen::StoreChoices() const {
  Store("PlayersCount", gameConfig.playersCount);
  Store("GameType", int(gameConfig.gameType));
  Store("TimeLimit", timeLimitNormal);
  Store("TimeLimitBattleships", timeLimitBattleships);
  Store("RespawnCnt", gameConfig.respawnCnt);
  Store("ReservedGame", gameConfig.reservedGame);
  Store("ClansOnlyGame", lastClansOnlyGame);
  Store("UseMortars", gameConfig.useMortars);
  Store("PortAttackMortarsDisable", gameConfig.portAttackMortarsDisable);
  Store("Speed2x", gameConfig.speed2x);
  Store("RacingMapIndex", lastRacingMapIndex);
  Store("RacingAmmoDrops", lastRacingAmmoDrops);
  Store("PortAttackAmmoDrops", lastPortAttackAmmoDrops);
  // Comes last: its Prefs::Save also covers the values stored above, and runs even when no ship is
  // chosen.
  StoreSelectedShip(gameConfig.localPlayerShip);
}

// Must run after every change of the game type, the track or a time limit, since the map, laps and
// time limit in gameConfig are set only here.
void MultiplayerStartGameScreen::FitChoicesToGameType() {
  using Config = MultiplayerConfig;
  // The count is not kept for each type: going from 8 players to a type that allows at most 4
  // leaves 4, and the 8 is not brought back.
  gameConfig.playersCount = NearestPlayersCount(Config::GetPlayersCount(gameConfig.gameType), gameConfig.playersCount);
  gameConfig.timeLimit = Is(eMultiGameTypeBattleships) ? timeLimitBattleships : timeLimitNormal;
  if (Is(eMultiGameTypeRacing)) {
    // racingMaps and racingLaps run in parallel, so one index must be valid in both.
    gameConfig.map = Config::racingMaps[lastRacingMapIndex];
    gameConfig.racingLaps = Config::racingLaps[lastRacingMapIndex];
    gameConfig.ammoDrops = lastRacingAmmoDrops;
  } else {
    // A map is drawn on every pass here, so changing the time limit in PvP may change the map too.
    gameConfig.map = Random::Range(Config::minMap, Config::maxMap + 1);
    gameConfig.racingLaps = 0;
    gameConfig.ammoDrops = Is(eMultiGameTypePortAttack) && lastPortAttackAmmoDrops;
  }
}

// Works on a copy, so that the host's choices are still there when he picks another type. A
// battleships match draws its hour here, so two calls may differ; take one result for one match.
MultiplayerGameConfig MultiplayerStartGameScreen::GetMatchConfig() const {
  MultiplayerGameConfig match = gameConfig;
  if (!Is(eMultiGameTypePvP) && !Is(eMultiGameTypeBattleships)) match.timeLimit = 0;
  if (!Is(eMultiGameTypeRoyale)) match.respawnCnt = 0;

  if (Is(eMultiGameTypePortAttack)) {
    // Here the checkbox sets portAttackMortarsDisable, which goes along unchanged, so the ordinary
    // mortar choice must not count.
    match.useMortars = true;
  } else if (Is(eMultiGameTypeRoyale)) {
    match.useMortars = match.speed2x = true;
    match.reservedGame = false;
  } else if (Is(eMultiGameTypeBattleships)) {
    match.playersCount = 2;
    match.map = 0;
    match.hour = Random::Range(kMorningHour, kLastBattleshipsHour + 1);
    match.allowStorm = match.useMortars = match.speed2x = false;
  }
  return match;
}

// The ship.

void MultiplayerStartGameScreen::ChooseRememberedShip() {
  // A default ship info rather than no value: UpdateRows dereferences the optional even when no
  // ship is available.
  gameConfig.localPlayerShip = MultiplayerShipInfo();
  shipName.clear();
  const std::vector<ManifestPtr> ships = Player::GetShipsManifestsAvailableForMultiplayer();
  if (ships.empty()) return;

  // Tries the stored uid, then the active ship, then the first in the list. The position in this
  // list becomes the ship's local index.
  auto chosen = std::ranges::find(ships, Stored("SelectedShip", -1), &Manifest::uid);
  if (chosen == ships.end()) chosen = std::ranges::find(ships, true, &Manifest::activeShip);
  if (chosen == ships.end()) chosen = ships.begin();
  ChooseShip(**chosen, int(chosen - ships.begin()));
}

void MultiplayerStartGameScreen::ChooseShip(Manifest& manifest, int idx) {
  gameConfig.localPlayerShip = MultiplayerShipInfo{manifest.typeID, idx, manifest.uid, manifest.GetSaveString()};
  shipName = manifest.myName;
}

bool MultiplayerStartGameScreen::IsShipSelected(int id, int localIndex) const {
  const auto& ship = gameConfig.localPlayerShip;
  return ship && ship->id == id && ship->localIndex == localIndex;
}

void MultiplayerStartGameScreen::SetSelectedShip(bool selected, const ManifestPtr& manifest, int idx) {
  if (!selected) return;
  ChooseShip(*manifest, idx);
  UpdateItemsFromGameConfig();
}

ManifestPtr MultiplayerStartGameScreen::GetSelectedShipManifestForShop() const {
  return gameConfig.LocalShipManifest();
}

void MultiplayerStartGameScreen::OnChangedSelectedShipInSession(const std::optional<MultiplayerShipInfo>& shipInfo) {
  // Stored first, because ChooseRememberedShip reads the uid back from Prefs. Before the first
  // opening that step is left to InitGameConfig.
  StoreSelectedShip(shipInfo);
  if (choicesLoaded) ChooseRememberedShip();
}

void MultiplayerStartGameScreen::StoreSelectedShip(const std::optional<MultiplayerShipInfo>& shipInfo) {
  // Only a positive uid is remembered. It is written twice, as the latest choice and as the latest
  // of its tier: for tier 2 the second key is NetConfig_SelectedShipUID_Tier2.
  if (shipInfo && shipInfo->uid > 0) {
    const std::string tier = std::to_string(MultiplayerSession::GetSessionTier(shipInfo->id));
    Store("SelectedShip", shipInfo->uid);
    Store("SelectedShipUID_Tier" + tier, shipInfo->uid);
    Prefs::SetString("NetConfig_SelectedShipDate_Tier" + tier, DateTime::Now().ToString());
  }
  Prefs::Save();
}

// Buttons.

void MultiplayerStartGameScreen::OnScrollGameType(int dir) {
  gameConfig.gameType = StepChoice(MultiplayerConfig::gameTypes, gameConfig.gameType, dir);
  FitChoicesToGameType();
  UpdateItemsFromGameConfig();
}

void MultiplayerStartGameScreen::OnScrollPlayersCount(int dir) {
  const std::vector<int>& counts = MultiplayerConfig::GetPlayersCount(gameConfig.gameType);
  gameConfig.playersCount = StepChoice(counts, gameConfig.playersCount, dir);
  UpdateItemsFromGameConfig();
}

// Changes the field behind the visible row; FitChoicesToGameType then brings it into gameConfig,
// in a race as the map with its laps.
void MultiplayerStartGameScreen::OnScrollTimeLimit(int dir) {
  if (Is(eMultiGameTypeRacing)) {
    lastRacingMapIndex = StepIndex(lastRacingMapIndex, dir, MultiplayerConfig::racingMaps.size());
  } else if (Is(eMultiGameTypeBattleships)) {
    timeLimitBattleships = StepChoice(MultiplayerConfig::timeLimitsBattleships, timeLimitBattleships, dir);
  } else {
    timeLimitNormal = StepChoice(MultiplayerConfig::timeLimits, timeLimitNormal, dir);
  }
  FitChoicesToGameType();
  UpdateItemsFromGameConfig();
}

void MultiplayerStartGameScreen::OnScrollRespawn(int dir) {
  gameConfig.respawnCnt = StepChoice(MultiplayerConfig::respawnCounts, gameConfig.respawnCnt, dir);
  UpdateItemsFromGameConfig();
}

void MultiplayerStartGameScreen::OnSwitchReservedGame(bool on) { gameConfig.reservedGame = on; }

void MultiplayerStartGameScreen::OnSwitch2xSpeed(bool on) { gameConfig.speed2x = on; }

// One box stands for three settings. The tests here must agree with those in UpdateCheckboxes,
// which choose its label and state.
void MultiplayerStartGameScreen::OnSwitchClansOnlyGame(bool on) {
  if (Is(eMultiGameTypeRacing)) {
    gameConfig.ammoDrops = lastRacingAmmoDrops = on;
  } else if (Is(eMultiGameTypePortAttack)) {
    gameConfig.ammoDrops = lastPortAttackAmmoDrops = on;
  } else {
    gameConfig.clansOnlyGame = lastClansOnlyGame = on;
  }
}

// The conditional picks the field that is assigned, so in a port attack useMortars keeps its
// value.
void MultiplayerStartGameScreen::OnSwitchUseMortars(bool on) {
  (Is(eMultiGameTypePortAttack) ? gameConfig.portAttackMortarsDisable : gameConfig.useMortars) = on;
}

void MultiplayerStartGameScreen::OnSelectShip() { session->OnSelectShip(false); }

void MultiplayerStartGameScreen::OnSelectCargoShop() { session->OnSelectCargoShop(); }

void MultiplayerStartGameScreen::OnStartGame() {
  // She sails with what has been bought for her since she was chosen.
  if (const ManifestPtr ship = GetSelectedShipManifestForShop())
    gameConfig.localPlayerShip->save = ship->GetSaveString();
  // Stores the host's choices, not the match settings, in which unused ones are zeroed or forced.
  StoreChoices();
  session->StartGame(GetMatchConfig());
}

void MultiplayerStartGameScreen::OnBack() { session->OnBackFromStartGameScreen(); }

// Showing.

void MultiplayerStartGameScreen::UpdateItemsFromGameConfig() {
  UpdateRows();
  UpdateCheckboxes();
}

// What is hidden here must agree with what GetMatchConfig drops or fixes, or the host would set
// something that has no effect.
void MultiplayerStartGameScreen::UpdateRows() {
  const bool sailing = !Is(eMultiGameTypeBattleships);
  const bool racing = Is(eMultiGameTypeRacing);
  SetActive(selectedShipRow, sailing);
  SetActive(shopButton, sailing);
  SetActive(playersCntRow, sailing);
  SetActive(timeLimitRow, racing || Is(eMultiGameTypePvP));
  SetActive(timeLimitBRow, !sailing);
  SetActive(respawnRow, Is(eMultiGameTypeRoyale));

  const MultiplayerShipInfo& ship = *gameConfig.localPlayerShip;
  UI::SetText(selectedShipName, ship.uid < 0 ? "" : shipName + " - " + ShipData::GetTypeName(ship.id));
  UI::SetText(gameTypeValue, MatchTexts::GameType(gameConfig.gameType));
  UI::SetKey(gameTypeInfo, "tNetGameTypeInfo_" + EnumName(gameConfig.gameType));
  const bool twoSides = Is(eMultiGameTypePvP) || Is(eMultiGameTypePvE);
  UI::SetText(playersCntValue, twoSides ? MatchTexts::Lineup(gameConfig) : std::to_string(gameConfig.playersCount));
  UI::SetKey(timeLimitLabel, racing ? "tNetMapLabel" : "tNetTimeLimitLabel");
  UI::SetText(timeLimitValue, racing ? MatchTexts::Lineup(gameConfig) : MatchTexts::TimeLimit(gameConfig));
  UI::SetText(timeLimitBValue, MatchTexts::TimeLimit(gameConfig));
  UI::SetText(respawnValue, MatchTexts::Respawns(gameConfig.respawnCnt));
}

void MultiplayerStartGameScreen::UpdateCheckboxes() {
  const auto show = [](CloudSave_Checkbox* box, bool shown, bool checked) {
    SetActive(box, shown);
    box->SetChecked(checked);
  };
  const bool royale = Is(eMultiGameTypeRoyale);
  const bool tunable = !royale && !Is(eMultiGameTypeBattleships);
  const bool portAttack = Is(eMultiGameTypePortAttack);
  show(reservedCheckbox, !royale, gameConfig.reservedGame);
  show(speed2xCheckbox, tunable, gameConfig.speed2x);
  show(useMortarsCheckbox, tunable, portAttack ? gameConfig.portAttackMortarsDisable : gameConfig.useMortars);
  UI::SetKey(useMortarsCheckboxText, portAttack ? "tNetPortAttackMortarsSetting" : "tNetUseMortarsSetting");

  const bool clans = Is(eMultiGameTypePvP) && CloudSave_UserSession::logged_clan_id != 0 && !hideClansOnly;
  // A box that is not offered must not leave the flag set, for instance after the player has left
  // his clan. lastClansOnlyGame is untouched, so StoreChoices still writes the earlier choice.
  if (!clans) gameConfig.clansOnlyGame = false;
  show(clansOnlyGameCheckbox, clans || portAttack || Is(eMultiGameTypeRacing),
       clans ? gameConfig.clansOnlyGame : gameConfig.ammoDrops);
  UI::SetKey(clansOnlyGameCheckboxText, clans ? "tNetClanOnlyGameSetting" : "tNetRacingAmmoDropsSetting");
}
