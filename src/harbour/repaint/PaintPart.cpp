/*
 * Ties each paintable part to its slot among the ship's colours, its label and its material's
 * colour, mostly through one table. The rows of the table stand in the order in which Ring offers
 * the parts, which is why the slot numbers beside them jump about.
 */
#include "harbour/repaint/PaintPart.h"

#include "engine/render/Material.h"

namespace {

using enum RepaintColorType;

// A ship with no more colours than this is taken to have no extra cabin, and Ring leaves the
// cabin's parts out.
constexpr size_t kSlotsWithoutCabin = 8;

struct Entry {
  PaintPart part;
  size_t slot;  ///< On a ship with an extra cabin.
  const char* labelKey;
};

constexpr Entry kParts[] = {
    {{Hull, 1}, 0, "tRepaintPartDeck"},
    {{Hull, 2}, 1, "tRepaintPartHull"},
    {{Hull, 3}, 2, "tRepaintPartRim"},
    {{Hull, 4}, 3, "tRepaintPartSide"},
    {{Hull, PaintPart::kCannonPorts}, 10, "tRepaintCannonPorts"},
    {{ExtraCabin, 2}, 7, "tRepaintPartExtraCabin"},
    {{ExtraCabin, 3}, 9, "tRepaintPartExtraCabinSide"},
    {{ExtraCabin, 1}, 8, "tRepaintPartExtraCabinRim"},
    {{Rig, 2}, 4, "tRepaintPartMast"},
    {{Rig, 4}, 5, "tRepaintPartBoom"},
    {{Sails, -1}, PaintPart::kSailsSlot, "tRepaintPartSails"},
};

const Entry& EntryOf(PaintPart part) {
  // The last entry, the sails, also answers for an emblem.
  return *std::find_if(std::begin(kParts), std::end(kParts) - 1,
                       [&](const Entry& entry) { return entry.part == part; });
}

}  // namespace

std::vector<PaintPart> PaintPart::Ring(size_t slotCount, bool hasCannonPorts) {
  std::vector<PaintPart> ring;
  for (const Entry& entry : kParts) {
    if (entry.part.IsCannonPorts() && !hasCannonPorts) continue;
    if (entry.part.type == ExtraCabin && slotCount <= kSlotsWithoutCabin) continue;
    ring.push_back(entry.part);
  }
  return ring;
}

size_t PaintPart::GetManifestColorIndexFromType(size_t slotCount) const {
  // Without a cabin the ports take the last of eight slots, 7, which belongs to a cabin part on
  // ships that have one; there the ports use 10.
  return IsCannonPorts() && slotCount <= kSlotsWithoutCabin ? kSlotsWithoutCabin - 1 : EntryOf(*this).slot;
}

const char* PaintPart::LabelKey() const {
  if (IsEmblem()) return index == 1 ? "tSailSymbolsColor1" : "tSailSymbolsColor2";
  return EntryOf(*this).labelKey;
}

Color PaintPart::ColorOf(const Material& paint) const {
  // The ports' index of 5 merely tells them apart from other hull parts, so they read the same
  // property as index 2.
  return paint.GetColor(fmt::format("_Color{}", IsCannonPorts() ? 2 : index));
}
