// The save string: fields that each end in ";". A fixed head is followed by a tail that has grown release by release.
// The reader stops quietly where an older tail ends, and keeps the fields of a newer one to write them back.
// Other readers rely on the positions of the head, and every marker here is file format.
#include "cloud/account/CareerOwner.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "frame/server/CloudSave_Utils.h"
#include "missions/quests/SideQuestsManager.h"
#include "missions/sea/Mission.h"
#include "state/Areas.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "state/player/SaveFields.h"

namespace {

// Turns a Career into the save string and back. WriteSave sends one FieldWriter through WriteHead
// and WriteTail; ReadSave lets a SaveReader take the fields in the same order, section by section,
// into a Career of its own. Most fields are known by position alone, so the two orders must stay
// in step. A fault in the head or inside a list that has begun fails the whole read, while a tail
// field that is absent just leaves its target as it was. Player's methods stand around this:
// GetSaveString settles name and owner before writing, and LoadFromString replaces the career only
// after a read has succeeded.
constexpr std::string_view kSaveUIDPrefix = "#!";
// Stands between the treasure fields and the used bonuses. If ReadStanding finds another text
// there, it takes the tail as ended.
constexpr const char* kTailMarker = "VER45FIX";
// Must match the number of values that IndependentMissionField writes; a record with fewer parts
// is dropped.
constexpr int kIndependentMissionParts = 8;
/// Stands among the used bonuses for an item that is still to be chosen. Their ids are never negative.
constexpr int kItemToChoose = -1;

/// In the order of the save, which is not that of eParty.
constexpr std::array kLaterNations{&Career::reputationPortugal, &Career::reputationHaiti,     &Career::reputationUSA,
                                   &Career::reputationColombia, &Career::reputationVenezuela, &Career::reputationMexico,
                                   &Career::reputationPanama,   &Career::reputationDominican};

// Writer and reader both walk this table, so its order is file format: swapping two entries would
// swap their values in every existing save.
constexpr std::array kChallengeFields{&Career::lastCompletedChallangeOfTheDayId,
                                      &Career::currentChallangeOfTheDayId,
                                      &Career::currentChallangeOfTheDayCounter1,
                                      &Career::currentChallangeOfTheDayCounter2,
                                      &Career::currentRubyCount,
                                      &Career::totalReceivedRubyCount};

// Pairs a text with the flag that ReadVersions sets when it finds that text in its place.
// WriteTail writes every text, so once an older career has been saved and read again, its flags
// are true.
struct VersionMarker {
  const char* text;
  bool Career::*found;
};
// Each text is compared only at its own position, so a new one belongs at the end. Put in front,
// it would be compared with "ver_8.3" from an existing save, "ver_8.3" with "ver_8.4" and so on,
// and the flags would come out false.
constexpr VersionMarker kVersionMarkers[] = {{"ver_8.3", &Career::loadededver83orLater},
                                             {"ver_8.4", &Career::loadededver84orLater},
                                             {"ver_8.5", &Career::loadededver85orLater},
                                             {"ver_9.7", &Career::loadededver97orLater}};

// ---- Writing ----

std::string IndependentMissionField(const IndependentMissionShip& away) {
  // Commas part the values because ";" already ends the field. ParseIndependentMissions takes them
  // in this same order.
  return fmt::format("{},{},{},{},{},{},{},{}", away.shipUID, int(away.missionType), away.startDay,
                     away.lastEarningsDay, away.nextEarningsDay, away.returnDay, away.returnToArea,
                     away.totalEarningsGold);
}

// ReadCareer and ReadPossessions mirror this order field by field; a value added or left out here
// shifts everything behind it.
void WriteHead(FieldWriter& save, const Career& career, bool emptySaveUID) {
  save.Add(Player::saveVersion, career.gold, career.area, career.day, career.hour, career.pseudominute);
  save.Add(career.maxBaseArea, career.maxMap, int(career.task), career.experience, career.lastPaymentDay);
  // With emptySaveUID a "0" fills the place of the name, so that the later positions hold. The
  // reader skips the first value here and relies on career.special instead.
  save.Add(career.special.HasRemovedAds() ? 2 : 0, int(career.homeParty), emptySaveUID ? "0" : career.netName);
  save.Add(career.skillPoints, career.level, career.upgrade.GetSaveString());
  // No count goes in front: the reader takes as many fields as its own array has, so the size of
  // career.reputation is part of the format.
  for (const int points : career.reputation) save.Add(points);

  // Ship books are not saved. The rest are gathered first, since the count in front of a list must
  // match the items that are really written.
  std::vector<std::string> items;
  for (const ManifestPtr& item : career.manifest) {
    if (!item->isShipBook) items.push_back(item->GetSaveString());
  }
  save.AddList(items);

  std::vector<std::string> missions;
  for (const MissionPtr& mission : career.mis) {
    if (mission) missions.push_back(mission->GetSaveString());
  }
  save.AddList(missions);
  save.AddList(career.towns);
  save.Add(career.special.GetSaveString());
}

void WriteTail(FieldWriter& save, const Career& career) {
  save.AddList(career.hiddenTowns);
  save.Add(career.reputationSmuggler, career.reputationFerry);
  save.AddList(career.shipPlans, ShipData::AsStored);
  save.Add(career.currTreasureIslandId, career.currTreasureIslandTownId, kTailMarker);
  std::vector<int> bonuses = career.usedFreeBonusItems;
  // Ships the open choices inside the list: used bonuses 4 and 9 with a count of 2 are written as
  // 4, 9, -1, -1, and ReadStanding turns the two -1 back into the count. The count must not be
  // negative, as size_t would make it huge.
  bonuses.insert(bonuses.end(), size_t(career.addNextFreeBonusItemsCnt), kItemToChoose);
  save.AddList(bonuses);
  save.Add(career.reputationCaptain, career.pirateFlags.GetSaveString());
  for (int Career::*nation : kLaterNations) save.Add(career.*nation);
  save.AddList(career.customizedShipColors, Manifest::ColorToInt);
  save.AddList(career.netBannedPlayersIDs);
  // Names are free text; in Base64 they cannot contain a ";" that would split the field.
  save.AddList(career.netBannedPlayersNames, CloudSave_Utils::EncodeBase64);
  save.Add(career.netFairnessRatingVal, career.netFairnessRatingUpdateTime.ToString());
  for (int Career::*field : kChallengeFields) save.Add(career.*field);
  save.AddList(career.shipPlansDeveloped, ShipData::AsStored);
  save.Add(SideQuestsManager::WriteProgress(career.quests));
  save.AddList(career.shipsOnIndependentMission, IndependentMissionField);
  // Tag and id form one field, which lets GetSaveCloudUserId find the id without knowing its
  // position.
  save.Add(Player::cloudSaveIDTag + std::to_string(career.startGameCloudSaveUserID), Player::inAppLogTag);
  save.AddList(career.inAppPurchasesLog);
  save.Add(Player::extraBasesTag);
  save.AddList(career.extraBasesRewards);
  for (const VersionMarker& marker : kVersionMarkers) save.Add(marker.text);
  // Has to stay last: the reader collects these fields only behind the markers that it knows.
  if (!career.unknownRestOfSave.empty()) save.Add(career.unknownRestOfSave);
}

// ---- Reading ----

std::optional<uint32_t> ParseAccountId(std::string_view field) {
  // Reads 64 bits and keeps the lower 32, because an id may have been written through a signed
  // int: "-1294967296" and "3000000000" both give 3000000000.
  const std::optional<int64_t> id = Str::ParseInt64(field);
  return id ? std::optional(uint32_t(*id)) : std::nullopt;
}

std::optional<Color> ParseColor(std::string_view field) {
  const std::optional<int> packed = Str::ParseInt(field);
  return packed ? std::optional(Manifest::IntToColor(*packed)) : std::nullopt;
}

std::optional<std::string> ParseText(std::string_view field) { return std::string(field); }

std::optional<std::string> ParseName(std::string_view field) { return CloudSave_Utils::DecodeBase64(field); }

// An item that does not load makes List fail the whole save, unlike a mission, which is only
// dropped.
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
    // Each record has a reader of its own, so a bad number in it spoils this record and not the
    // save.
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

// The first ship with a number keeps it; a later one with the same number, or with 0, draws until
// it gets a free one. Of ships numbered 7, 0, 7 only the first stays as it is. The items are
// shared pointers, so the ships themselves change although the list is const.
void MakeShipUIDsUnique(const Fleet::Items& items) {
  std::set<int> taken{0};  // By the buildings.
  for (const ManifestPtr& item : items) {
    if (!item->IsShip()) continue;
    while (!taken.insert(item->uid).second) item->uid = DrawReplacementShipUID();
  }
}

/// Reads a save into a career of its own.
class SaveReader {
public:
  // Drops one closing ";", which ends the last field rather than starting another. Left in, it
  // would add an empty field that the tail would take for one more value.
  explicit SaveReader(std::string_view text) : fields(text.substr(0, text.size() - text.ends_with(';')), ';') {}

  std::optional<Career> Read() {
    // Another version is refused before anything else is read, since the positions below hold for
    // this one only.
    if (fields.Int() != Player::saveVersion) return std::nullopt;
    ReadCareer();
    ReadPossessions();
    ReadDiscoveries();
    ReadStanding();
    ReadOnlineRecords();
    ReadUndertakings();
    ReadAccount();
    ReadVersions();
    // The sections do not report faults one by one; they gather in the reader and are judged here.
    // The career is moved out, so a SaveReader serves for a single Read.
    return fields.Ok() ? std::optional(std::move(career)) : std::nullopt;
  }

private:
  /// A count and that many fields. A count below 1 is an empty list.
  template <class T>
  std::vector<T> List(std::optional<T> (*parse)(std::string_view)) {
    const int count = fields.Int();
    // A count of 5 with 3 fields left fails the save before the loop starts, so a damaged count
    // cannot make it run on.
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
    if (!target.LoadFromString(fields.Text())) fields.Fail();
  }

  /// Whether the tail goes on with a field that meets the condition. Once it has ended, it stays ended.
  bool TailHas(bool condition = true) {
    // A field that does not fit ends the tail without failing the save: what lies behind it can no
    // longer be matched by position, so all later targets keep their values.
    tailEnded = tailEnded || fields.AtEnd() || !condition;
    return !tailEnded;
  }
  // The field is peeked at before TailHas looks for the end, so Peek must bear being called there.
  bool TailHasNumber() { return TailHas(Str::ParseInt(fields.Peek()).has_value()); }

  void TailInt(int& target) {
    if (TailHasNumber()) target = fields.Int();
  }

  template <class T>
  void TailList(std::vector<T>& target, std::optional<T> (*parse)(std::string_view)) {
    // Only the count is optional. Once it is there, List applies its full strictness, and a short
    // or unreadable list fails the save.
    if (TailHasNumber()) target = List(parse);
  }

  /// A list of records on ship plans that each take `stride` numbers.
  void TailRecords(std::vector<int>& target, size_t stride) {
    if (!TailHasNumber()) return;
    target = List(Str::ParseInt);
    // Cuts off an incomplete last record: 7 numbers with a stride of 3 become 6.
    target.resize(target.size() / stride * stride);
    std::ranges::transform(target, target.begin(), ShipData::AsPlanned);
  }

  void ReadCareer() {
    career.gold = fields.Int();
    const int area = fields.Int();
    // Areas strictly between the two limits are replaced by Maracaibo; the limits themselves are
    // kept.
    career.area = area > Areas::kFirstSeaSpot && area < Areas::kFirstHiddenTown ? Areas::kMaracaibo : area;
    career.day = fields.Int();
    career.hour = fields.Int(0, 23);
    career.pseudominute = fields.Int();
    career.maxBaseArea = std::min(fields.Int(), Areas::kLastPirateBase);
    career.maxMap = fields.Int(0, INT32_MAX);
    career.task = eTask(fields.Int());
    career.experience = fields.Int();
    career.lastPaymentDay = fields.Int();
    fields.Skip();  // A copy of "ads removed" for those who do not read the whole save.
    career.homeParty = fields.EnumUpTo(eParty::netPlayer10);
    career.netName = fields.Text();
    career.skillPoints = fields.Int();
    career.level = fields.Int(0, INT32_MAX);
    Packed(career.upgrade);
    for (int& points : career.reputation) points = fields.Int();
  }

  void ReadPossessions() {
    const Fleet::Items items = List(ParseItem);
    MakeShipUIDsUnique(items);
    career.manifest = Fleet(items);
    // ParseText accepts any field, so List checks only the count here and leaves it to
    // ParseMissions to drop bad records.
    career.mis = ParseMissions(List(ParseText));
    career.towns = List(Str::ParseInt);
    Packed(career.special);
  }

  void ReadDiscoveries() {
    TailList(career.hiddenTowns, Str::ParseInt);
    TailInt(career.reputationSmuggler);
    TailInt(career.reputationFerry);
    TailRecords(career.shipPlans, 2);
    // Unlike TailInt, an unreadable number here counts as 0 and the tail goes on.
    if (TailHas()) career.currTreasureIslandId = Str::ParseInt(fields.Text()).value_or(0);
    if (TailHas()) {
      career.currTreasureIslandTownId = Str::ParseInt(fields.Text()).value_or(0);
      // Makes CheckLoadedTreasureMap test the pair when the next scene starts.
      career.checkLoadedTreasureIslandId = true;
    }
  }

  void ReadStanding() {
    if (TailHas(fields.Peek() == kTailMarker)) fields.Skip();
    TailList(career.usedFreeBonusItems, Str::ParseInt);
    career.addNextFreeBonusItemsCnt = int(std::erase(career.usedFreeBonusItems, kItemToChoose));
    TailInt(career.reputationCaptain);
    // The packed flags must themselves pass as a number, or the tail would end here.
    if (TailHasNumber()) Packed(career.pirateFlags);
    for (int Career::*nation : kLaterNations) TailInt(career.*nation);
    TailList(career.customizedShipColors, ParseColor);
  }

  void ReadOnlineRecords() {
    TailList(career.netBannedPlayersIDs, ParseAccountId);
    TailList(career.netBannedPlayersNames, ParseName);
    TailInt(career.netFairnessRatingVal);
    if (TailHas()) career.netFairnessRatingUpdateTime = DateTime::Parse(fields.Text()).value_or(DateTime());
    for (int Career::*field : kChallengeFields) TailInt(career.*field);
  }

  void ReadUndertakings() {
    TailRecords(career.shipPlansDeveloped, 3);
    if (TailHas()) career.quests = SideQuestsManager::ReadProgress(fields.Text());
    if (TailHasNumber()) career.shipsOnIndependentMission = ParseIndependentMissions(List(ParseText));
  }

  void ReadAccount() {
    // GetSaveCloudUserId looks for a tag between two ";", which the split has removed, so they are
    // put back. A field without the tag gives 0.
    if (TailHas()) career.startGameCloudSaveUserID = int(Player::GetSaveCloudUserId(';' + fields.Text() + ';'));
    if (TailHas()) fields.Skip();
    TailList(career.inAppPurchasesLog, ParseText);
    if (TailHas()) fields.Skip();
    TailList(career.extraBasesRewards, Str::ParseInt);
  }

  void ReadVersions() {
    for (const VersionMarker& marker : kVersionMarkers) {
      if (TailHas()) career.*marker.found = fields.Text() == marker.text;
    }
    std::vector<std::string> rest;
    while (TailHas()) rest.push_back(fields.Text());
    // Joined without a closing ";", as the writer ends the last field itself.
    career.unknownRestOfSave = Str::Join(rest, ";");
  }

  FieldReader fields;
  bool tailEnded = false;
  Career career;
};

}  // namespace

// More than a getter: it cleans or replaces the name, may record the owner and clears the two
// change flags. WriteSave alone leaves the career untouched.
std::string Player::GetSaveString(bool emptySaveUID) {
  netName = WithoutSeparators(netName);
  if (!HaveSaveUIDInNetName(netName)) netName = GenerateSaveUID();
  // An owner once recorded is not overwritten here, and none is recorded while there is a rival.
  if (startGameCloudSaveUserID == 0 && !CareerOwner::HasRival())
    startGameCloudSaveUserID = int(CloudSave_UserSession::logged_account_id);

  netBannedPlayersChanged = false;
  netFairnessRatingChanged = false;
  ResetFairnessRatingFromPrefs();
  return WriteSave(career, emptySaveUID);
}

std::string WriteSave(const Career& career, bool emptySaveUID) {
  FieldWriter save(';');
  WriteHead(save, career, emptySaveUID);
  WriteTail(save, career);
  return save.text;
}

std::optional<Career> ReadSave(std::string_view text) { return SaveReader(text).Read(); }

// Runs the full read and throws the result away, so it applies the same test as LoadFromString.
bool IsSoundSave(std::string_view text) { return ReadSave(text).has_value(); }

bool Player::LoadFromString(std::string_view text) {
  // Read to the side first: a save that fails leaves the running career as it was.
  std::optional<Career> saved = ReadSave(text);
  if (!saved) return false;
  career = std::move(*saved);
  initialized = true;
  ReadFairnessRatingFromPrefs();
  return true;
}

// The prefix alone is not enough: "#!5" counts, "#!" does not.
bool Player::HaveSaveUIDInNetName(std::string_view name) {
  return name.size() > kSaveUIDPrefix.size() && name.starts_with(kSaveUIDPrefix);
}

/// It has random numbers of its own: how often a captain's game is saved does not change his luck.
std::string Player::GenerateSaveUID() {
  static RandomStream chance = Random::State();
  return fmt::format("{}{}", kSaveUIDPrefix, uint32_t(DrawClockUID(10000, chance.Value())));
}

// Works on the raw text, without reading the other fields. A missing tag, a number without a
// closing ";" or an unreadable one gives 0.
uint32_t Player::GetSaveCloudUserId(std::string_view playerSave) {
  // Only at the start of a field: a ship's name may contain the marker too.
  const std::string marker = std::string(";") + cloudSaveIDTag;
  const size_t found = playerSave.find(marker);
  if (found == playerSave.npos) return 0;
  const std::string_view rest = playerSave.substr(found + marker.size());
  const size_t end = rest.find(';');
  return end == rest.npos ? 0 : ParseAccountId(rest.substr(0, end)).value_or(0);
}
