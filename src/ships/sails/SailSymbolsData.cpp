/*
 * Builds the list of sail emblems and decides which sails of a ship can carry one. The first call
 * to Instance spawns the catalogue and numbers its emblems, and the searches by uid rest on those
 * numbers. For a ship, InitPaintSailsElements lists and numbers the sails once, and
 * FillPaintSailsElements later picks from them and puts them in painting order. Saves hold both
 * kinds of uid, so the numbering rules must stay stable.
 */
#include "ships/sails/SailSymbolsData.h"

#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "ships/Ship.h"
#include "ships/rigging/RigElement.h"

RECORD(SailSymbol, FIELDS(texture, haveColor1, haveColor2, defaultColor1, defaultColor2));
RECORD(SailSymbolsPack, FIELDS(type, symbols));
COMPONENT(SailSymbolsData, FIELDS(sailPacks, materialSymbolSquare, materialSymbolTrapez, materialDefaultSquare,
                                  materialDefaultTrapez, materialEmptySymbolTexture, customizeSymbolsColors));

namespace {

// Type 2, slot 3 gives 2 * 65536 + 3 = 131075. A slot must stay below this number, or it would run
// into the next type.
constexpr int kSlotsPerPack = 65536;
constexpr int kLevelsPerSegment = 256;

// The segment outweighs the level: segment 1, level 2 gives 258, ahead of anything in segment 2,
// which starts at 512.
constexpr int Prior(RigSegment segment, RigLevel level) { return int(segment) * kLevelsPerSegment + int(level); }

/// The courses of the fore and main masts, or else the fore topsail, or else the first sail there is.
void ChooseForAutoPaint(std::vector<SailElementInfo>& sails) {
  // Counts across all the calls below, so the limits are totals: two fore courses leave no room
  // for a main one, and the topsail is taken only while nothing has been chosen.
  int chosen = 0;
  const auto choose = [&](RigSegment segment, RigLevel level, int limit) {
    for (SailElementInfo& sail : sails)
      if (chosen < limit && sail.prior == Prior(segment, level)) {
        sail.canAutoPaint = true;
        ++chosen;
      }
  };
  // The list belongs to the ship and is chosen from again on each call, so old marks must go
  // first.
  for (SailElementInfo& sail : sails) sail.canAutoPaint = false;
  choose(RigSegment::fore_mast, RigLevel::deck, 2);
  choose(RigSegment::grot_mast, RigLevel::deck, 2);
  choose(RigSegment::fore_mast, RigLevel::first, 1);
  if (chosen == 0 && !sails.empty()) sails.front().canAutoPaint = true;
}

}  // namespace

SailSymbolsData* SailSymbolsData::Instance() {
  if (!inst) {
    inst = &Templates::Spawn("SailSymbolsData")->Require<SailSymbolsData>();
    inst->object->KeepAcrossScenes();
    inst->InitiateData();
  }
  return inst;
}

// The list points into sailPacks, so neither the packs nor their symbols may be added to, removed
// or moved afterwards.
void SailSymbolsData::InitiateData() {
  for (SailSymbolsPack& pack : sailPacks)
    for (size_t slot = 0; slot < pack.symbols.size(); ++slot) {
      SailSymbol& symbol = pack.symbols[slot];
      // An empty slot is left out but still counts, so the emblems after it keep their uids.
      if (!symbol.texture) continue;
      symbol.uid = int(pack.type) * kSlotsPerPack + int(slot);
      symbol.pack = &pack;
      allSymbols.push_back(&symbol);
    }
}

const SailSymbol* SailSymbolsData::FindSymbol(int uid) {
  const auto& symbols = GetSymbols();
  const auto found = std::ranges::find(symbols, uid, &SailSymbol::uid);
  return found == symbols.end() ? nullptr : *found;
}

int SailSymbolsData::FindSailSaveIndex(int sailUID, std::span<const SaveSailSymbol> saved) {
  const auto found = std::ranges::find(saved, sailUID, &SaveSailSymbol::sailUID);
  return found == saved.end() ? -1 : int(found - saved.begin());
}

const SaveSailSymbol* SailSymbolsData::FindSailSave(int sailUID, std::span<const SaveSailSymbol> saved) {
  const int index = FindSailSaveIndex(sailUID, saved);
  return index < 0 ? nullptr : &saved[size_t(index)];
}

// The result points into `sails` and is valid only as long as that storage is.
const SailElementInfo* SailSymbolsData::FindPaintSailsElement(int sailUID, std::span<const SailElementInfo> sails) {
  const auto found = std::ranges::find(sails, sailUID, &SailElementInfo::uid);
  return found == sails.end() ? nullptr : &*found;
}

// Climbs from the part to the ship, putting each name in front, and leaves out the ship's own. Rig
// elements give their original name, segment and level, joined by bars.
std::string SailSymbolsData::GetChildNamePath(const Ship* ship, const Object* part) {
  std::vector<std::string> pieces;
  for (; part && part != ship->object; part = part->Parent()) {
    const RigElement* rig = part->Get<RigElement>();
    pieces.insert(
        pieces.begin(),
        rig ? fmt::format("{}|{}|{}", rig->GetOrgName(), EnumName(rig->segment), EnumName(rig->level)) : part->name);
  }
  return Str::Join(pieces, "/");
}

std::vector<SailElementInfo> SailSymbolsData::InitPaintSailsElements(Ship* ship) {
  std::vector<SailElementInfo> sails;
  for (RigElement* rig : ship->object->GetAllInChildren<RigElement>(true)) {
    if (rig->type == RigType::frontsail) Log::Error("frontsail");
    if (rig->type == RigType::sail && (rig->sailType == SailType::square || rig->sailType == SailType::trapez))
      sails.push_back(
          {.rig = rig, .path = GetChildNamePath(ship, rig->object), .prior = Prior(rig->segment, rig->level)});
  }
  // The uid is the place in this order, so renaming or adding a sail can shift the numbers that
  // saves refer to. Case is ignored, and equal paths keep the order in which they were found.
  std::ranges::stable_sort(sails, {}, [](const SailElementInfo& sail) { return Str::ToUpper(sail.path); });
  for (size_t i = 0; i < sails.size(); ++i) sails[i].uid = int(i);
  return sails;
}

std::vector<SailElementInfo> SailSymbolsData::FillPaintSailsElements(Ship* ship, bool all) {
  ChooseForAutoPaint(ship->allPaintSailElements);
  std::vector<SailElementInfo> sails = ship->GetAllPaintSailElements();
  // Dropping and sorting leave the uids alone, so a uid is no index into the result; use
  // FindPaintSailsElement.
  std::erase_if(sails, [&](const SailElementInfo& sail) { return !sail.rig || !(all || sail.canAutoPaint); });
  std::ranges::stable_sort(sails, {}, &SailElementInfo::prior);
  return sails;
}
