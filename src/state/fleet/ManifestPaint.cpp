// A fleet item's looks, and bringing its ship into a scene with them.
#include "engine/render/Renderer.h"
#include "sea/weapons/Cannon.h"
#include "ships/Ship.h"
#include "ships/ShipsManager.h"
#include "state/fleet/Manifest.h"

namespace {

// Colour lists have grown twice: by three colours for the cabin, and by one for the gun carriages.
constexpr size_t kBasicColors = 7;
constexpr size_t kColorsWithCabin = 10;

// Goes by the length of the list: 7 colours lack the cabin's three. With hullExtra alone these are
// copied from the hull's; with hullExtra2 the first push makes 8, which the last step then fills
// up to 10. A list that comes with 8 gets just those last two.
void AddCabinColors(std::vector<Color>& colors, const Ship& ship) {
  const Renderer* cabin = ship.hullExtra ? ship.hullExtra : ship.hullExtra2;
  if (!cabin || !cabin->SharedMaterial()) return;
  const Material& paint = *cabin->SharedMaterial();
  if (colors.size() == kBasicColors && !ship.hullExtra2) colors.insert(colors.end(), {colors[1], colors[2], colors[3]});
  if (colors.size() == kBasicColors) colors.push_back(paint.GetColor("_Color2"));
  if (colors.size() == kBasicColors + 1)
    colors.insert(colors.end(), {paint.GetColor("_Color1"), paint.GetColor("_Color3")});
}

// Of several matching materials the last one found decides; with none the colour stays kClear.
Color CarriageColor(const Ship& ship) {
  Color color = kClear;
  for (const Cannon* cannon : ship.object->GetAllInChildren<Cannon>()) {
    if (!cannon->inWall) continue;
    for (const Renderer* part : cannon->object->GetAllInChildren<Renderer>()) {
      for (const auto& material : part->SharedMaterials()) {
        if (material && Str::ContainsIgnoreCase(material->name, "wood_rig")) color = material->GetColor("_Color2");
      }
    }
  }
  return color;
}

void BringColorsUpToDate(std::vector<Color>& colors, const Ship& ship) {
  // Cabin first, because the carriage colour must stay last: 7 colours become 8 on a ship without
  // a cabin and 11 on one with it. Running this again on the same ship adds nothing.
  AddCabinColors(colors, ship);
  if (colors.size() == kBasicColors || colors.size() == kColorsWithCabin) colors.push_back(CarriageColor(ship));
}

}  // namespace

void Manifest::SpawnShip(Vec3 pos, float heading) {
  if (!IsShip()) return;
  ship = ShipsManager::SpawnShip(typeID, pos, heading);
  ship->AddManifest(shared_from_this());
  ship->SetColor(color);
  // Needs the live ship, whose materials supply missing colours, and must precede SetCustomColors.
  // The list grows in the record itself, so the next save has the added colours too.
  if (customColors) BringColorsUpToDate(*customColors, *ship);
  ship->SetCustomColors(customColors);
  ship->SetSailSymbols(sailSymbols);
}

void Manifest::SetCustomColors(std::optional<std::vector<Color>> colors) {
  customColors = std::move(colors);
  if (ship) ship->SetCustomColors(customColors);
}

void Manifest::SetSailSymbols(std::optional<std::vector<SaveSailSymbol>> symbols) {
  sailSymbols = std::move(symbols);
  if (ship) ship->SetSailSymbols(sailSymbols);
}

int Manifest::ColorToInt(Color color) {
  uint32_t packed = 0;
  for (int channel = 0; channel < 4; ++channel) {
    // Clamped before the cast, as a negative float has no defined unsigned value. Opaque red gives
    // 0xFF0000FF, which is a negative int.
    packed |= uint32_t(RoundToInt(Clamp(color[channel] * 255, 0, 255))) << (8 * channel);
  }
  return int(packed);
}

Color Manifest::IntToColor(int packed) {
  Color color;
  for (int channel = 0; channel < 4; ++channel) color[channel] = float(uint32_t(packed) >> (8 * channel) & 255) / 255;
  return color;
}
