// A ship's three coats: a stock scheme, the player's own colours over it, and emblems on her sails.
#include "engine/render/Renderer.h"
#include "sea/weapons/CannonBattery.h"
#include "ships/Ship.h"
#include "ships/rigging/RigElement.h"
#include "ships/rigging/RigMarks.h"
#include "ships/sails/Sail.h"
#include "ships/sails/SailSymbolsData.h"
#include "state/fleet/Manifest.h"

namespace {

using Colors = std::vector<Color>;

constexpr int kStockSchemes = 32;
constexpr int kEmblemPrice = 10;
constexpr int kEmblemColorPrice = 3;
constexpr int kPointsPerRecycledUnit = 10;

/// The places in a list of custom colours. The gun carriages come last: at 7 without a cabin, at 10 with one.
enum Paint : size_t { hull1, hull2, hull3, hull4, masts, yards, sails, cabin2, cabin1, cabin3, gunsWithCabin };

// Eight colours put the guns at 7, the place that cabin2 has in a longer list, and eleven put them
// at 10. The answer can lie past the end, as for a list of seven, so users compare it with the
// size.
size_t GunPaint(const Colors& colors) { return colors.size() < cabin3 ? cabin2 : gunsWithCabin; }

std::vector<Renderer*> ChildRenderers(const Renderer& parent) {
  std::vector<Renderer*> renderers;
  for (const Object* child : parent.object->Children()) {
    if (auto* renderer = child->Get<Renderer>()) renderers.push_back(renderer);
  }
  return renderers;
}

// The children wear a different material from the part itself. Only direct children are reached,
// so deeper parts need a call of their own.
void ApplyScheme(Renderer* part, const std::shared_ptr<Material>& own, const std::shared_ptr<Material>& ofChildren) {
  if (!part) return;
  part->SetMaterial(own);
  for (Renderer* child : ChildRenderers(*part)) child->SetMaterial(ofChildren);
}

/// The slots of a renderer that hold paintable timber.
std::vector<int> WoodSlots(const Renderer& renderer) {
  std::vector<int> slots;
  for (int slot = 0; slot < renderer.MaterialCount(); ++slot) {
    // Timber is known by its material's name alone, in any case of letters. Empty slots are passed
    // over, and a renderer may have several that match.
    const auto& material = renderer.SharedMaterial(slot);
    if (material && Str::ContainsIgnoreCase(material->name, "wood_rig")) slots.push_back(slot);
  }
  return slots;
}

const Material* FirstWood(const Renderer* renderer) {
  if (!renderer) return nullptr;
  const std::vector<int> slots = WoodSlots(*renderer);
  return slots.empty() ? nullptr : renderer->SharedMaterial(slots.front()).get();
}

std::vector<Renderer*> Spars(const Ship& ship) {
  std::vector<Renderer*> spars;
  for (const Object* part : ship.object->Subtree()) {
    // Two kinds of spar are known only by name, the others by their RigElement. An object that is
    // also a sail is left out, since canvas is painted separately.
    const bool rigging = part->name == "Rig" || part->name == "junk_boom" || part->Get<RigElement>();
    auto* renderer = rigging && !part->Get<Sail>() ? part->Get<Renderer>() : nullptr;
    if (renderer) spars.push_back(renderer);
  }
  return spars;
}

void PaintHull(Renderer* half, const Colors& colors, Color trim) {
  if (!half) return;
  Material& planking = *half->OwnMaterial();
  planking.SetColor("_Color1", colors[hull1]);
  planking.SetColor("_Color2", colors[hull2]);
  planking.SetColor("_Color3", colors[hull3]);
  planking.SetColor("_Color4", colors[hull4]);
  // Fittings use the colours in another order than the planking: their first slot takes hull3 and
  // their third hull4. They also get the trim, which the planking itself keeps untouched.
  for (Renderer* child : ChildRenderers(*half)) {
    Material& fitting = *child->OwnMaterial();
    fitting.SetColor("_Color1", colors[hull3]);
    fitting.SetColor("_Color2", colors[hull2]);
    fitting.SetColor("_Color3", colors[hull4]);
    fitting.SetColor("_ColorS", trim);
  }
}

void PaintCabin(Renderer* cabin, const Colors& colors, Color trim) {
  if (!cabin || colors.size() <= cabin2) return;
  std::vector<Renderer*> parts = ChildRenderers(*cabin);
  parts.push_back(cabin);
  for (Renderer* part : parts) {
    Material& material = *part->OwnMaterial();
    material.SetColor("_Color2", colors[cabin2]);
    material.SetColor("_ColorS", trim);
    // A list too short for cabin1 and cabin3 changes only the second colour and the trim. The
    // other two stay as the material had them.
    if (colors.size() <= cabin3) continue;
    material.SetColor("_Color1", colors[cabin1]);
    material.SetColor("_Color3", colors[cabin3]);
  }
}

void PaintRig(const Ship& ship, const Colors& colors) {
  for (Renderer* spar : Spars(ship)) {
    for (int slot : WoodSlots(*spar)) {
      spar->OwnMaterial(slot)->SetColor("_Color2", colors[masts]);
      spar->OwnMaterial(slot)->SetColor("_Color4", colors[yards]);
    }
  }
  for (Sail* sail : ship.object->GetAllInChildren<Sail>()) {
    if (auto* canvas = sail->object->Get<Renderer>()) canvas->OwnMaterial()->SetColor(colors[sails]);
    // The sail keeps this second material besides the one on its renderer. Left out, it would
    // still hold the old colour.
    if (sail->materialNormal) sail->materialNormal->SetColor(colors[sails]);
  }
}

struct RigCount {
  int masts = 0;
  int yards = 0;
  int sails = 0;
};

RigCount CountRig(const Ship& ship) {
  RigCount count;
  for (const Object* part : ship.object->Subtree()) {
    if (part->Get<Sail>()) {
      ++count.sails;
    } else if (const auto* spar = part->Get<RigElement>()) {
      count.masts += spar->type == RigType::mast;
      count.yards += spar->type == RigType::yard || spar->type == RigType::backyard;
    }
  }
  return count;
}

}  // namespace

void Ship::SetColor(int index) {
  // An index outside 0 to 31 falls back to the first scheme. The manifest takes the corrected
  // index even if a material then fails to load.
  if (index < 0 || index >= kStockSchemes) index = 0;
  manifest->color = index;
  const auto hullColor = Material::Load(fmt::format("Materials/Hull_{}", index));
  const auto cabinColor = Material::Load(fmt::format("Materials/Cabin_{}", index));
  if (!hullColor || !cabinColor) return;
  // The port half is a child of the starboard one, so it must come second.
  ApplyScheme(hullForDestruction, hullColor, cabinColor);
  ApplyScheme(hullForDestructionLeft, hullColor, cabinColor);
  ApplyScheme(hullExtra, cabinColor, cabinColor);
  // The new material does not carry this ship's damage, so the condition of both sides is written
  // to it again.
  UpdateHullTexture();
}

void Ship::SetCustomColors(const std::optional<Colors>& colors) {
  // The hull and the rig read the places up to sails without checking, so a list of fewer than
  // seven colours is refused as a whole.
  if (!colors || colors->size() <= sails) return;
  const Color trim = hullForDestruction ? hullForDestruction->SharedMaterial()->GetColor("_ColorS") : kClear;
  // Starboard goes first here too. It paints the port half as one of its fittings, with hull3 in
  // the first slot, and the next call puts the planking's own order back.
  PaintHull(hullForDestruction, *colors, trim);
  PaintHull(hullForDestructionLeft, *colors, trim);
  PaintCabin(hullExtra, *colors, trim);
  PaintCabin(hullExtra2, *colors, trim);
  PaintRig(*this, *colors);
  SetCustomColorsBattery(colors);
}

Colors Ship::GetCustomColors() const {
  // Eleven places with a cabin, eight without, so the guns' colour is the last in both cases and
  // agrees with GunPaint. Parts that she lacks stay clear.
  Colors colors((hullExtra || hullExtra2 ? gunsWithCabin : cabin2) + 1, kClear);
  if (hullForDestruction) {
    const Material& planking = *hullForDestruction->SharedMaterial();
    colors[hull1] = planking.GetColor("_Color1");
    colors[hull2] = planking.GetColor("_Color2");
    colors[hull3] = planking.GetColor("_Color3");
    colors[hull4] = planking.GetColor("_Color4");
  }
  if (const Renderer* cabin = hullExtra2 ? hullExtra2 : hullExtra) {
    colors[cabin2] = cabin->SharedMaterial()->GetColor("_Color2");
    colors[cabin1] = cabin->SharedMaterial()->GetColor("_Color1");
    colors[cabin3] = cabin->SharedMaterial()->GetColor("_Color3");
  }
  // The first spar with timber speaks for the whole rig, as PaintRig gives the same two colours to
  // each of them.
  for (const Renderer* spar : Spars(*this)) {
    if (const Material* wood = FirstWood(spar)) {
      colors[masts] = wood->GetColor("_Color2");
      colors[yards] = wood->GetColor("_Color4");
      break;
    }
  }
  if (const auto* sail = object->GetInChildren<Sail>()) {
    // A torn sail keeps its condition in the alpha, which is no part of the paint.
    colors[sails] = WithAlpha(sail->object->Require<Renderer>().SharedMaterial()->GetColor(), 1);
  }
  for (const CannonBattery* guns : battery) {
    if (const Material* wood = guns ? FirstWood(guns->object->Get<Renderer>()) : nullptr) {
      colors.back() = wood->GetColor("_Color2");
      break;
    }
  }
  return colors;
}

void Ship::SetCustomColorsBattery(const std::optional<Colors>& colors) {
  for (CannonBattery* guns : battery) UpdateCustomColorsBattery(guns, colors);
}

void Ship::UpdateCustomColorsBattery(CannonBattery* guns, const std::optional<Colors>& colors) {
  auto* renderer = guns ? guns->object->Get<Renderer>() : nullptr;
  // A list that ends before the guns' place leaves them as they are.
  if (!renderer || !colors || GunPaint(*colors) >= colors->size()) return;
  for (int slot : WoodSlots(*renderer)) renderer->OwnMaterial(slot)->SetColor("_Color2", (*colors)[GunPaint(*colors)]);
}

void Ship::UpdateCustomColorsBattery(CannonBattery* guns) const {
  UpdateCustomColorsBattery(guns, manifest->customColors);
}

int Ship::GetRepaintShipPrice(const Colors& initialColors, const Colors& colors, int changedSymbolsCnt,
                              int changedSymbolsColorsCnt) const {
  const RigCount rig = CountRig(*this);
  // Areas come from the ship's size. For 10 by 5 by 40, both sides make 400 and the rails 80, so
  // hull1 costs 16, hull2 10, hull3 5.6 and hull4 7, before rounding.
  const float sides = sizeV.y * sizeV.z * 2;
  const float rails = sizeV.z * 2;
  const std::pair<size_t, float> jobs[] = {{hull1, sizeV.x * sizeV.z * 0.04f},
                                           {hull2, sides * 0.025f},
                                           {hull3, rails * 0.07f},
                                           {hull4, sides * 0.25f * 0.07f},
                                           {cabin2, rails * 0.07f},
                                           {masts, float(rig.masts) * 0.7f},
                                           {yards, float(rig.yards) * 0.7f},
                                           {sails, float(rig.sails)},
                                           {GunPaint(colors), float(CountCannonsInWalls()) * 0.1f}};

  int price = kEmblemPrice * changedSymbolsCnt + kEmblemColorPrice * changedSymbolsColorsCnt;
  for (const auto& [paint, cost] : jobs) {
    if (paint >= initialColors.size() || paint >= colors.size()) continue;
    const Color change = colors[paint] - initialColors[paint];
    // Differences of about a hundred-thousandth or less are taken for rounding and cost nothing.
    // Each job is rounded by itself: four guns come to 0.4 and are painted free, while six come to
    // 0.6 and cost 1.
    if (LengthSquared(Vec3(change)) + Square(change.a) >= 1e-10f) price += RoundToInt(cost);
  }
  return price;
}

void Ship::SetSailSymbols(const std::optional<std::vector<SaveSailSymbol>>& symbols) {
  // No list leaves the emblems alone, while an empty list clears them, because a sail that is not
  // found in it gets none.
  if (!symbols) return;
  for (const auto& element : SailSymbolsData::FillPaintSailsElements(this, true)) {
    auto* sail = element.rig->object->Get<Sail>();
    if (!sail) continue;
    if (const SaveSailSymbol* saved = SailSymbolsData::FindSailSave(element.uid, *symbols)) {
      sail->SetSailSymbol(SailSymbolsData::FindSymbol(saved->symbolUID), saved->color1, saved->color2);
    } else {
      sail->SetSailSymbol(nullptr, kClear, kClear);
    }
  }
}

void Ship::RestoreOriginalSailMaterials() {
  for (const auto& element : SailSymbolsData::FillPaintSailsElements(this, true)) {
    if (auto* sail = element.rig->object->Get<Sail>()) sail->RestoreOriginalSailMaterial();
  }
}

// Both sectors are added before the division, so only one remainder is lost: 155 and 148 give 30
// units, where dividing each first would give 29.
int Ship::GetSailClothCountForRecycle() const { return (manifest->sail + manifest->sailBack) / kPointsPerRecycledUnit; }

int Ship::GetWoodsCountForRecycle() const { return (manifest->hull + manifest->hullLeft) / kPointsPerRecycledUnit; }
