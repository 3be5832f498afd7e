// A fleet item as one field of parts between commas. A ship's field has grown over the releases, so its colours, its
// uid and everything after the hold may be missing. It also arrives from other players, and is trusted in nothing.
#include "lobby/menu/PlayerNames.h"
#include "sea/batteryDirection.h"
#include "state/bases/eBuilding.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "state/fleet/StrangersPapers.h"
#include "state/player/SaveFields.h"

namespace {

constexpr int kLoadedWarehouseSizePerLevel = 4000;  // More than a new one holds; stored saves may be that full.
constexpr int kPartsPerEmblem = 4;
constexpr size_t kLongestPapers = 4096;  // Bytes. A fully painted ship of the line has some 1,000.
constexpr int kLongestName = 20;         // Characters, as "Queen Anne's Revenge".

/// Takes a part such as "cc7" and gives its number. A part without the marker is left unread.
std::optional<int> ReadMarked(FieldReader& parts, std::string_view marker) {
  if (!parts.Peek().starts_with(marker)) return std::nullopt;
  const std::optional<int> number = Str::ParseInt(parts.Text().substr(marker.size()));
  if (!number) parts.Fail();
  return number;
}

std::optional<int> ReadMarkedCount(FieldReader& parts, std::string_view marker, int partsPerItem) {
  const std::optional<int> count = ReadMarked(parts, marker);
  if (!count || (*count >= 0 && *count <= parts.Remaining() / partsPerItem)) return count;
  parts.Fail();
  return std::nullopt;
}

void ReadHold(Manifest& item, FieldReader& parts) {
  item.hold = std::make_shared<CargoHold>();
  item.hold->LoadFromStringTable(parts);
}

void ReadColors(Manifest& ship, FieldReader& parts) {
  const int count = ReadMarkedCount(parts, "cc", 1).value_or(0);
  if (count == 0) return;
  for (Color& color : ship.customColors.emplace(count)) color = Manifest::IntToColor(parts.Int());
}

void ReadEmblems(Manifest& ship, FieldReader& parts) {
  ship.sailSymbols.reset();
  if (parts.AtEnd()) return;
  const std::optional<int> count = parts.Peek() == "ss" ? std::nullopt : ReadMarkedCount(parts, "ss", kPartsPerEmblem);
  if (!count) {
    parts.Skip();
    return;
  }
  for (SaveSailSymbol& emblem : ship.sailSymbols.emplace(*count)) {
    emblem.sailUID = parts.Int();
    emblem.symbolUID = parts.Int();
    emblem.color1 = Manifest::IntToColor(parts.Int());
    emblem.color2 = Manifest::IntToColor(parts.Int());
  }
}

void ReadMatchSettings(Manifest& ship, FieldReader& parts) {
  if (!parts.AtEnd()) ship.useInMultiplayer = parts.Bool();
  for (int& ammo : ship.batteryAmmoType) {
    if (parts.AtEnd()) return;
    ammo = parts.Int();
    if (ammo < -1 || ammo > int(eCargo::explball)) ammo = int(eCargo::ball);
  }
}

void LoadFromStringShip(Manifest& ship, FieldReader& parts) {
  ship.type = eManifest::ship;
  ship.activeShip = parts.Int() == 1;
  ship.area = parts.Int();
  ship.myName = parts.Text();
  for (int* value : {&ship.typeID, &ship.crew, &ship.sail, &ship.sailBack, &ship.hull, &ship.hullLeft})
    *value = parts.Int();
  for (int& count : ship.guns) count = parts.Int();
  ship.color = parts.Int();
  ReadColors(ship, parts);
  ship.uid = ReadMarked(parts, "uid").value_or(int(int64_t(Time::Now() * 1000)));
  if (!ship.upgrade.LoadFromString(parts.Text())) parts.Fail();
  ReadHold(ship, parts);
  if (!parts.AtEnd()) ship.inAppPurchaseInfo = parts.Text();
  ReadEmblems(ship, parts);
  ReadMatchSettings(ship, parts);
  ship.hold->LoadLaterGoods(parts);
}

void LoadFromStringBuilding(Manifest& building, FieldReader& parts) {
  building.type = eManifest::building;
  building.activeShip = false;
  building.area = parts.Int();
  building.typeID = parts.Int(0, kBuildingKinds - 1);
  for (int* value : {&building.b_level, &building.b_day, &building.b_slot}) *value = parts.Int();
  if (eBuilding(building.typeID) == eBuilding::Warehouse) {
    ReadHold(building, parts);
    building.hold->LoadLaterGoods(parts);
    building.hold->SetSize(int(int64_t(building.b_level) * kLoadedWarehouseSizePerLevel));
  }
  building.RestoreBuildingName();
}

bool Read(Manifest& item, std::string_view field) {
  FieldReader parts(field, ',');
  item.upgrade.Init();
  if (parts.Text() == "b") {
    LoadFromStringBuilding(item, parts);
  } else {
    LoadFromStringShip(item, parts);
  }
  return parts.Ok();
}

/// Older releases rounded maxima down, or had lower ones: a ship that was whole then is whole now.
int Corrected(int value, int maximum, int formerMaximum) {
  value = Clamp(value, 0, maximum);
  return value == formerMaximum || value == maximum - 1 ? maximum : value;
}

/// Small merchants once berthed more hands, and those who signed on then stay aboard.
int FormerBerths(const Manifest& ship) {
  static const std::map<int, int> formerCrews{{101, 10}, {102, 14}, {201, 16}, {301, 18}, {401, 20}};
  const auto former = formerCrews.find(ship.typeID);
  if (former == formerCrews.end()) return ShipData::GetCrew(ship);
  const int berths = ShipData::Get(ship.typeID).Crew;
  return (ShipData::GetCrew(ship) * former->second + berths - 1) / berths;
}

/// Bomb ketches once had seven guns a side. Those that no longer have a port lie in the hold.
void CorrectGuns(Manifest& ship, const std::array<int, 4>& ports) {
  constexpr int kBombKetch = 351, kFormerBroadside = 7;
  for (size_t side = 0; side < ship.guns.size(); ++side) {
    const int saved = ship.guns[side];
    ship.guns[side] = Clamp(saved, 0, ports[side]);
    const bool rebuilt = ship.typeID == kBombKetch && side <= size_t(batteryDirection::left);
    if (rebuilt) ship.hold->hold[size_t(eCargo::cannon)] += Clamp(saved, ports[side], kFormerBroadside) - ports[side];
  }
}

/// A negative amount once made room for more than the hold can take, so such a hold sheds goods until it fits.
void CorrectHold(CargoHold& hold) {
  if (std::ranges::min(hold.hold) >= 0) return;
  for (int& amount : hold.hold) amount = std::max(amount, 0);
  for (int good = kCargoKinds - 1; good >= 0 && hold.GetFreeSpace() < 0; --good) hold.ClearCargo(eCargo(good));
}

/// Even without a gun, a pirates' three-decker has less room.
bool IsStoredFirstRate(const Manifest& ship) {
  Manifest unarmed;
  unarmed.typeID = ShipData::piratesThreeDecker;
  unarmed.upgrade = ship.upgrade;
  return ship.typeID == unarmed.typeID && ship.hold->GetSize() > ShipData::GetCargoSize(unarmed);
}

void CorrectShip(Manifest& ship) {
  if (IsStoredFirstRate(ship)) ship.typeID = ShipData::firstRate;
  const ShipDataElement& row = ShipData::Get(ship.typeID);
  CorrectGuns(ship, row.guns);
  const int berths = ShipData::GetCrew(ship);
  ship.crew = ship.crew > berths ? std::min(ship.crew, FormerBerths(ship)) : Corrected(ship.crew, berths, berths);
  for (int* side : {&ship.hull, &ship.hullLeft}) {
    *side = Corrected(*side, ShipData::GetHull(ship), ShipData::GetHullBefore72Rebalansing(ship));
  }
  for (int* end : {&ship.sail, &ship.sailBack}) {
    *end = Corrected(*end, ShipData::GetSail(ship), ShipData::GetSailBefore72Rebalansing(ship));
  }
  ship.UpdateCargoSize();
  CorrectHold(*ship.hold);
  for (const eUpgrade id : {eUpgrade::stay_Sail, eUpgrade::yard_Sail, eUpgrade::cannonFront, eUpgrade::cannonBack}) {
    if (row.HasBlockedUpgrade(id)) ship.upgrade.Remove(id);
  }
  ship.CheckCrew();
}

void WriteEmblems(FieldWriter& parts, const std::optional<std::vector<SaveSailSymbol>>& emblems) {
  parts.Add(emblems ? fmt::format("ss{}", emblems->size()) : "0");
  if (!emblems) return;
  for (const SaveSailSymbol& emblem : *emblems) {
    parts.Add(emblem.sailUID, emblem.symbolUID, Manifest::ColorToInt(emblem.color1),
              Manifest::ColorToInt(emblem.color2));
  }
}

}  // namespace

std::string Manifest::GetSaveString() { return IsShip() ? GetSaveStringShip() : GetSaveStringBuilding(); }

std::string Manifest::GetSaveStringShip() {
  myName = WithoutSeparators(myName);
  const std::vector<Color> colors = customColors.value_or(std::vector<Color>());

  FieldWriter parts(',');
  parts.Add("s", int(activeShip), area, myName, ShipData::AsStored(typeID), crew, sail, sailBack, hull, hullLeft);
  parts.Add(guns[0], guns[1], guns[2], guns[3], color, fmt::format("cc{}", colors.size()));
  for (const Color& paint : colors) parts.Add(ColorToInt(paint));
  parts.Add(fmt::format("uid{}", uid), upgrade.GetSaveString());
  parts.text += hold->GetSaveString();
  parts.Add(WithoutSeparators(inAppPurchaseInfo));  // A gift brings this text from another player.
  WriteEmblems(parts, sailSymbols);
  parts.Add(int(useInMultiplayer), batteryAmmoType[0], batteryAmmoType[1], batteryAmmoType[2], batteryAmmoType[3]);
  hold->SaveLaterGoods(parts);
  parts.text.pop_back();  // Unlike a building's field, a ship's has no closing comma.
  return parts.text;
}

std::string Manifest::GetSaveStringBuilding() const {
  FieldWriter parts(',');
  parts.Add("b", area, typeID, b_level, b_day, b_slot);
  if (hold) {
    parts.text += hold->GetSaveString();
    hold->SaveLaterGoods(parts);
  }
  return parts.text;
}

bool Manifest::LoadFromString(std::string_view field) {
  if (Manifest trial; !Read(trial, field)) return false;
  Read(*this, field);
  if (IsShip()) CorrectShip(*this);
  return true;
}

ManifestPtr ReadStrangersPapers(std::string_view field) {
  Manifest trial;
  if (field.size() > kLongestPapers || !Read(trial, field)) return nullptr;
  if (!trial.IsShip() || !ShipData::Find(trial.typeID) || ShipData::IsCargo(trial.typeID)) return nullptr;
  const auto papers = std::make_shared<Manifest>();
  papers->LoadFromString(field);
  papers->myName = PlayerNames::OneLine(papers->myName, kLongestName);
  const std::array claimed = papers->hold->hold;
  papers->hold->hold.fill(0);
  for (int good = 0; good < kCargoKinds; ++good) papers->hold->Add(eCargo(good), claimed[size_t(good)]);
  return papers;
}
