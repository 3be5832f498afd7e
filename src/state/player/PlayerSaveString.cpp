// The save string: fields that each end in ";". A fixed head is followed by a tail that has grown release by release.
// The reader stops quietly where an older tail ends, and keeps the fields of a newer one to write them back.
// Other readers rely on the positions of the head, and every marker here is file format.
#include "cloud/account/CloudSave_UserSession.h"
#include "frame/server/CloudSave_Utils.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/sea/Mission.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/player/SaveFields.h"

namespace {

constexpr std::string_view kSaveUIDPrefix = "#!";
constexpr const char* kTailMarker = "VER45FIX";
constexpr int kIndependentMissionParts = 8;

/// In the order of the save, which is not that of eParty.
constexpr std::array kLaterNations{&Player::reputationPortugal, &Player::reputationHaiti,     &Player::reputationUSA,
                                   &Player::reputationColombia, &Player::reputationVenezuela, &Player::reputationMexico,
                                   &Player::reputationPanama,   &Player::reputationDominican};

constexpr std::array kChallengeFields{&Player::lastCompletedChallangeOfTheDayId,
                                      &Player::currentChallangeOfTheDayId,
                                      &Player::currentChallangeOfTheDayCounter1,
                                      &Player::currentChallangeOfTheDayCounter2,
                                      &Player::currentRubyCount,
                                      &Player::totalReceivedRubyCount};

struct VersionMarker {
  const char* text;
  bool* found;
};
constexpr VersionMarker kVersionMarkers[] = {{"ver_8.3", &Player::loadededver83orLater},
                                             {"ver_8.4", &Player::loadededver84orLater},
                                             {"ver_8.5", &Player::loadededver85orLater},
                                             {"ver_9.7", &Player::loadededver97orLater}};

// ---- Writing ----

std::string IndependentMissionField(const IndependentMissionShip& away) {
  return fmt::format("{},{},{},{},{},{},{},{}", away.shipUID, int(away.missionType), away.startDay,
                     away.lastEarningsDay, away.nextEarningsDay, away.returnDay, away.returnToArea,
                     away.totalEarningsGold);
}

void WriteHead(FieldWriter& save, bool emptySaveUID) {
  save.Add(Player::saveVersion, Player::gold, Player::area, Player::day, Player::hour, Player::pseudominute);
  save.Add(Player::maxBaseArea, Player::maxMap, int(Player::task), Player::experience, Player::lastPaymentDay);
  save.Add(Player::special.HasRemovedAds() ? 2 : 0, int(Player::homeParty), emptySaveUID ? "0" : Player::netName);
  save.Add(Player::skillPoints, Player::level, Player::upgrade.GetSaveString());
  for (const int points : Player::reputation) save.Add(points);

  std::vector<std::string> items;
  for (const ManifestPtr& item : Player::manifest) {
    if (!item->isShipBook) items.push_back(item->GetSaveString());
  }
  save.AddList(items);

  std::vector<std::string> missions;
  for (const MissionPtr& mission : Player::mis) {
    if (mission) missions.push_back(mission->GetSaveString());
  }
  save.AddList(missions);
  save.AddList(Player::towns);
  save.Add(Player::special.GetSaveString());
}

void WriteTail(FieldWriter& save) {
  save.AddList(Player::hiddenTowns);
  save.Add(Player::reputationSmuggler, Player::reputationFerry);
  save.AddList(Player::shipPlans);
  save.Add(Player::currTreasureIslandId, Player::currTreasureIslandTownId, kTailMarker);
  save.AddList(Player::usedFreeBonusItems);
  save.Add(Player::reputationCaptain, Player::pirateFlags.GetSaveString());
  for (const int* nation : kLaterNations) save.Add(*nation);
  save.AddList(Player::customizedShipColors, Manifest::ColorToInt);
  save.AddList(Player::netBannedPlayersIDs);
  save.AddList(Player::netBannedPlayersNames, CloudSave_Utils::EncodeBase64);
  save.Add(Player::netFairnessRatingVal, Player::netFairnessRatingUpdateTime.ToString());
  for (const int* field : kChallengeFields) save.Add(*field);
  save.AddList(Player::shipPlansDeveloped);
  save.Add(SideQuestsManager::GetSaveString());
  save.AddList(Player::shipsOnIndependentMission, IndependentMissionField);
  save.Add(Player::cloudSaveIDTag + std::to_string(Player::startGameCloudSaveUserID), Player::inAppLogTag);
  save.AddList(Player::inAppPurchasesLog);
  save.Add(Player::extraBasesTag);
  save.AddList(Player::extraBasesRewards);
  for (const VersionMarker& marker : kVersionMarkers) save.Add(marker.text);
  if (!Player::unknownRestOfSave.empty()) save.Add(Player::unknownRestOfSave);
}

// ---- Reading ----

std::optional<uint32_t> ParseAccountId(std::string_view field) {
  const std::optional<int64_t> id = Str::ParseInt64(field);
  return id ? std::optional(uint32_t(*id)) : std::nullopt;
}

std::optional<Color> ParseColor(std::string_view field) {
  const std::optional<int> packed = Str::ParseInt(field);
  return packed ? std::optional(Manifest::IntToColor(*packed)) : std::nullopt;
}

std::optional<std::string> ParseText(std::string_view field) { return std::string(field); }

std::optional<std::string> ParseName(std::string_view field) { return CloudSave_Utils::DecodeBase64(field); }

std::optional<ManifestPtr> ParseItem(std::string_view field) {
  auto item = std::make_shared<Manifest>();
  return item->LoadFromString(field) ? std::optional(item) : std::nullopt;
}

/// A damaged mission or voyage record is only dropped: neither is worth a career.
std::vector<MissionPtr> ParseMissions(const std::vector<std::string>& fields) {
  std::vector<MissionPtr> missions;
  for (const std::string& field : fields) {
    auto mission = std::make_shared<Mission>();
    if (mission->LoadFromString(field)) missions.push_back(mission);
  }
  return missions;
}

std::vector<IndependentMissionShip> ParseIndependentMissions(const std::vector<std::string>& fields) {
  std::vector<IndependentMissionShip> ships;
  for (const std::string& field : fields) {
    FieldReader parts(field, ',');
    if (parts.Remaining() < kIndependentMissionParts) continue;
    IndependentMissionShip away;
    away.shipUID = parts.Int();
    away.missionType = eIndependentMissionType(parts.Int());
    for (int* value : {&away.startDay, &away.lastEarningsDay, &away.nextEarningsDay, &away.returnDay,
                       &away.returnToArea, &away.totalEarningsGold}) {
      *value = parts.Int();
    }
    if (parts.Ok()) ships.push_back(away);
  }
  return ships;
}

void MakeShipUIDsUnique(const Fleet::Items& items) {
  std::set<int> taken;
  for (const ManifestPtr& item : items) {
    if (!item->IsShip()) continue;
    while (!taken.insert(item->uid).second) item->uid = DrawReplacementShipUID();
  }
}

/// Reads a save without touching the state: it only notes the changes, which are made once the whole text is known
/// to be sound.
class SaveReader {
public:
  explicit SaveReader(std::string_view text) : fields(text.substr(0, text.size() - text.ends_with(';')), ';') {}

  bool Read() {
    if (fields.Int() != Player::saveVersion) return false;
    Set(Player::startGameCloudSaveUserID, 0);
    Set(Player::unknownRestOfSave, {});
    for (const VersionMarker& marker : kVersionMarkers) Set(*marker.found, false);
    ReadCareer();
    ReadPossessions();
    ReadDiscoveries();
    ReadStanding();
    ReadOnlineRecords();
    ReadUndertakings();
    ReadAccount();
    ReadVersions();
    return fields.Ok();
  }

  void Apply() const {
    for (const auto& change : changes) change();
  }

private:
  template <class T>
  void Set(T& target, std::type_identity_t<T> value) {
    changes.push_back([&target, value = std::move(value)] { target = value; });
  }

  /// A count and that many fields. A count below 1 is an empty list.
  template <class T>
  std::vector<T> List(std::optional<T> (*parse)(std::string_view)) {
    const int count = fields.Int();
    if (count > fields.Remaining()) fields.Fail();
    std::vector<T> list;
    for (int i = 0; i < count && fields.Ok(); ++i) {
      if (std::optional<T> value = parse(fields.Text())) {
        list.push_back(std::move(*value));
      } else {
        fields.Fail();
      }
    }
    return list;
  }

  template <class T>
  void Packed(T& target) {
    T value = target;
    if (!value.LoadFromString(fields.Text())) fields.Fail();
    Set(target, value);
  }

  /// Whether the tail goes on with a field that meets the condition. Once it has ended, it stays ended.
  bool TailHas(bool condition = true) {
    tailEnded = tailEnded || fields.AtEnd() || !condition;
    return !tailEnded;
  }
  bool TailHasNumber() { return TailHas(Str::ParseInt(fields.Peek()).has_value()); }

  void TailInt(int& target) {
    if (TailHasNumber()) Set(target, fields.Int());
  }

  template <class T>
  void TailList(std::vector<T>& target, std::optional<T> (*parse)(std::string_view)) {
    if (TailHasNumber()) Set(target, List(parse));
  }

  /// A list of records that each take `stride` numbers.
  void TailRecords(std::vector<int>& target, size_t stride) {
    if (!TailHasNumber()) return;
    std::vector<int> numbers = List(Str::ParseInt);
    numbers.resize(numbers.size() / stride * stride);
    Set(target, numbers);
  }

  void ReadCareer() {
    Set(Player::gold, fields.Int());
    const int area = fields.Int();
    Set(Player::area, area > Areas::kFirstSeaSpot && area < Areas::kFirstHiddenTown ? Areas::kMaracaibo : area);
    Set(Player::day, fields.Int());
    Set(Player::hour, fields.Int(0, 23));
    Set(Player::pseudominute, fields.Int());
    Set(Player::maxBaseArea, std::min(fields.Int(), Areas::kLastPirateBase));
    Set(Player::maxMap, fields.Int(0, INT32_MAX));
    Set(Player::task, eTask(fields.Int()));
    Set(Player::experience, fields.Int());
    Set(Player::lastPaymentDay, fields.Int());
    fields.Skip();  // A copy of "ads removed" for those who do not read the whole save.
    Set(Player::homeParty, fields.EnumUpTo(eParty::netPlayer10));
    Set(Player::netName, fields.Text());
    Set(Player::skillPoints, fields.Int());
    Set(Player::level, fields.Int(0, INT32_MAX));
    Packed(Player::upgrade);
    for (int& points : Player::reputation) Set(points, fields.Int());
  }

  void ReadPossessions() {
    const Fleet::Items items = List(ParseItem);
    changes.push_back([items] {
      MakeShipUIDsUnique(items);
      Player::manifest = Fleet(items);
    });
    Set(Player::mis, ParseMissions(List(ParseText)));
    Set(Player::towns, List(Str::ParseInt));
    Packed(Player::special);
  }

  void ReadDiscoveries() {
    TailList(Player::hiddenTowns, Str::ParseInt);
    TailInt(Player::reputationSmuggler);
    TailInt(Player::reputationFerry);
    TailRecords(Player::shipPlans, 2);
    if (TailHas()) Set(Player::currTreasureIslandId, Str::ParseInt(fields.Text()).value_or(0));
    if (TailHas()) {
      Set(Player::currTreasureIslandTownId, Str::ParseInt(fields.Text()).value_or(0));
      Set(Player::checkLoadedTreasureIslandId, true);
    }
  }

  void ReadStanding() {
    if (TailHas(fields.Peek() == kTailMarker)) fields.Skip();
    TailList(Player::usedFreeBonusItems, Str::ParseInt);
    TailInt(Player::reputationCaptain);
    if (TailHasNumber()) Packed(Player::pirateFlags);
    for (int* nation : kLaterNations) TailInt(*nation);
    TailList(Player::customizedShipColors, ParseColor);
  }

  void ReadOnlineRecords() {
    TailList(Player::netBannedPlayersIDs, ParseAccountId);
    TailList(Player::netBannedPlayersNames, ParseName);
    if (!tailEnded) Set(Player::netBannedPlayersChanged, false);
    TailInt(Player::netFairnessRatingVal);
    if (TailHas()) {
      Set(Player::netFairnessRatingUpdateTime, DateTime::Parse(fields.Text()).value_or(DateTime()));
      Set(Player::netFairnessRatingStartedGame, false);
      Set(Player::netFairnessRatingChanged, false);
      changes.push_back(Player::ReadFairnessRatingFromPrefs);
    }
    for (int* field : kChallengeFields) TailInt(*field);
  }

  void ReadUndertakings() {
    TailRecords(Player::shipPlansDeveloped, 3);
    if (TailHas()) changes.push_back([quests = fields.Text()] { SideQuestsManager::LoadFromString(quests); });
    if (TailHasNumber()) Set(Player::shipsOnIndependentMission, ParseIndependentMissions(List(ParseText)));
  }

  void ReadAccount() {
    if (TailHas()) Set(Player::startGameCloudSaveUserID, int(Player::GetSaveCloudUserId(';' + fields.Text() + ';')));
    if (TailHas()) fields.Skip();
    TailList(Player::inAppPurchasesLog, ParseText);
    if (TailHas()) fields.Skip();
    TailList(Player::extraBasesRewards, Str::ParseInt);
  }

  void ReadVersions() {
    for (const VersionMarker& marker : kVersionMarkers) {
      if (TailHas()) Set(*marker.found, fields.Text() == marker.text);
    }
    std::vector<std::string> rest;
    while (TailHas()) rest.push_back(fields.Text());
    Set(Player::unknownRestOfSave, Str::Join(rest, ";"));
  }

  FieldReader fields;
  bool tailEnded = false;
  std::vector<std::function<void()>> changes;
};

}  // namespace

std::string Player::GetSaveString(bool emptySaveUID) {
  netName = WithoutSeparators(netName);
  if (!HaveSaveUIDInNetName(netName)) netName = GenerateSaveUID();
  if (startGameCloudSaveUserID == 0) startGameCloudSaveUserID = int(CloudSave_UserSession::logged_account_id);

  FieldWriter save(';');
  WriteHead(save, emptySaveUID);
  WriteTail(save);

  netBannedPlayersChanged = false;
  netFairnessRatingChanged = false;
  ResetFairnessRatingFromPrefs();
  return save.text;
}

bool IsSoundSave(std::string_view text) { return SaveReader(text).Read(); }

bool Player::LoadFromString(std::string_view text) {
  SaveReader reader(text);
  if (!reader.Read()) return false;
  reader.Apply();
  return true;
}

bool Player::HaveSaveUIDInNetName(std::string_view name) {
  return name.size() > kSaveUIDPrefix.size() && name.starts_with(kSaveUIDPrefix);
}

std::string Player::GenerateSaveUID() { return fmt::format("{}{}", kSaveUIDPrefix, uint32_t(DrawClockUID(10000))); }

uint32_t Player::GetSaveCloudUserId(std::string_view playerSave) {
  // Only at the start of a field: a ship's name may contain the marker too.
  const std::string marker = std::string(";") + cloudSaveIDTag;
  const size_t found = playerSave.find(marker);
  if (found == playerSave.npos) return 0;
  const std::string_view rest = playerSave.substr(found + marker.size());
  const size_t end = rest.find(';');
  return end == rest.npos ? 0 : ParseAccountId(rest.substr(0, end)).value_or(0);
}
