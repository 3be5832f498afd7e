/*
 * Scales each sail to show how far it is set and filled, and swaps its material for damage, repair
 * and emblems. StartYielded registers the sail with its ship and lets Update run only once the
 * rest scale is known. Update then eases `sail` towards TargetFold, draws on the damage that the
 * ship holds for its fore or aft sails, and calls Shape. Material changes mostly go through Wear,
 * which resets the colour, so a torn sail needs ShowCondition after it.
 */
#include "ships/sails/Sail.h"

#include "engine/render/Renderer.h"
#include "sea/command/ShipControl.h"
#include "ships/Ship.h"
#include "ships/rigging/RigElement.h"
#include "ships/sails/SailSymbolsData.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "ui/settings/MUI_data.h"
#include "world/weather/Weather.h"

COMPONENT(Sail, FIELDS(sailType, mulShape, mulMove, forceBack));

namespace {

constexpr std::string_view kTornMaterial = "Materials/sails_damaged";
constexpr float kTornBelow = 0.9f;
// Lower than kTornBelow, so between the two the look depends on what came last: at 0.85 a hit
// shows torn cloth and a repair shows whole cloth.
constexpr float kMendedFrom = 0.8f;
constexpr float kEditedScale = 1.5f;
constexpr float kLeastBelly = 0.1f;
/// How sharply a fore-and-aft sail fills as the wind comes off its plane.
constexpr float kSideSharpness = 5;

// The level indexes the table, so it must lie within 0 to 4. A fore mast sail at 0.8 comes to
// 0.88, or 0.78 if it is a fok. No result exceeds 0.99, so a slider at 1 furls nothing.
float PriorityOf(const RigElement& element, SailType type) {
  constexpr float kByLevel[] = {0.2f, 0.4f, 0.8f, 0.84f, 0.84f};
  float priority = kByLevel[int(element.level)];
  if (element.segment == RigSegment::fore_mast) priority += 0.08f;
  if (element.segment == RigSegment::bezan_mast) priority += 0.15f;
  return type == SailType::fok ? priority - 0.1f : priority;
}

void CopyEmblemPlacement(const Material& from, Material& to) {
  to.SetTextureScale("_SymTex", from.GetTextureScale("_SymTex"));
  to.SetTextureOffset("_SymTex", from.GetTextureOffset("_SymTex"));
}

}  // namespace

void Sail::OnCreated() {
  r = &object->Require<Renderer>();
  materialNormal = r->OwnMaterial();
  // Shared by all sails. If it fails to load, the next sail tries again, and ShowTorn leaves the
  // cloth as it is.
  if (!materialDamaged) materialDamaged = Material::Load(kTornMaterial);
  if (!materialDamaged) Log::Error("Sail material not found: {}", kTornMaterial);
}

Task Sail::StartYielded() {
  if (sailType == SailType::none) {
    DestroyComponent();
    co_return;
  }
  ship = object->GetInParents<Ship>();
  if (!ship) {
    Log::Error("Sail not parented to ship");
    DestroyComponent();
    co_return;
  }
  Classify();
  // After Classify, which would overwrite it, and before AddSail, which is told the group.
  if (forceBack) back = 1;
  ship->AddSail(back);
  co_await Frames(3);  // the rigging finds its places
  ready = true;
  scale = object->LocalScale();
  speed = Random::Range(1.5f, 2.1f);
  offset = Random::Range(0.0f, 2.5f);
}

// Without a RigElement the defaults stand: a fore sail, not a lower one, with priority 1.
void Sail::Classify() {
  const RigElement* element = object->Get<RigElement>();
  if (!element) return;
  const bool onFore = element->segment == RigSegment::fore_mast;
  const bool staysail = sailType == SailType::fok, gaff = sailType == SailType::gafel;
  lowerSail = (element->level == RigLevel::deck && !gaff && sailType != SailType::jonk) ||
              (staysail && onFore && element->level == RigLevel::first);
  // Relies on the order of RigSegment, in which the segments abaft the fore mast must compare
  // greater.
  const bool abaft =
      element->segment > RigSegment::fore_mast && !(staysail && element->segment == RigSegment::grot_mast);
  const bool cutterMainsail = gaff && onFore && ShipData::Get(ship->manifest->typeID).type == eShipType::cutter;
  back = abaft || cutterMainsail;
  priority = PriorityOf(*element, sailType);
}

// Setting and filling.

float Sail::Wind() const {
  const double phase = Time::Real() * speed;
  return 1 + 0.8f * std::sin(phase + offset) + 0.1f * std::sin(2 * phase + offset / 2) +
         0.1f * std::sin(3 * phase + offset / 3);
}

void Sail::Update() {
  if (!ready) return;
  if (ship->manifest->isShipBook) return object->SetLocalScale(scale);
  if (customizingState > 0) return object->SetLocalScale(scale * (customizingState == 2 ? kEditedScale : 1));
  // Closes a share of the gap equal to the frame time: from 0.1 towards 1, a frame of 0.02 s gives
  // 0.118.
  sail = Lerp(sail, TargetFold(), Time::Delta());
  // A sail set halfway or less takes no damage, and leaves it pending in the ship's pool.
  if (checkDamageTime < Time::Now() && sail > 0.5f) TakeDamage();
  Shape();
}

float Sail::TargetFold() const {
  // The slider acts only on the ship that ShipControl returns; other ships follow their own orders
  // alone.
  if (ship == ShipControl::GetShip() && priority > MUI_data::GetFloat(eSlider::shipSpeed)) return kFurled;
  const float target = ship->GetSailFold(back);
  return lowerSail ? std::min(target, ship->GetLowerSailFold()) : target;
}

void Sail::Shape() {
  // Wind in the plane of the sail gives 0. A component of 0.1 across it gives half the belly, and
  // 0.2 or more the full one.
  const float side = Clamp(-kSideSharpness * Dot(object->Right(), Weather::windDir), -1, 1);
  const auto boomBelly = [&](float towards) {
    const float belly = towards * sail * Belly(scale.x);
    // Keeps the cloth from collapsing to nothing as the wind changes sides. Small negative bellies
    // also become +0.1.
    return std::abs(belly) < kLeastBelly ? kLeastBelly : belly;
  };
  switch (sailType) {
    case SailType::square:
    case SailType::trapez: {
      fold = Clamp(fold + Dot(object->Forward(), Weather::windDir) * Time::RealDelta(), kFurled, 1);
      // The lesser of wind and setting limits both height and belly. A trapez also narrows: a fold
      // of 0.5 leaves 0.9 of its width.
      const float fill = std::min(fold, sail), width = sailType == SailType::trapez ? 0.8f + 0.2f * fold : 1;
      object->SetLocalScale({scale.x * width, scale.y * fill, fill * Belly(scale.z)});
      break;
    }
    case SailType::fok: {
      const float flutter = 1.1f + 0.1f * std::sin(Time::Now() * speed + offset);
      // `side` carries its sign into the scale, so the sail is mirrored when the wind crosses
      // over.
      object->SetLocalScale({sail * side * scale.x * flutter, scale.y * sail, scale.z});
      break;
    }
    case SailType::gafel:
      // The height never drops below 0.7 of its rest value; furling shows mainly along z.
      object->SetLocalScale({boomBelly(side), scale.y * (0.7f + 0.3f * sail), scale.z * sail});
      break;
    case SailType::jonk: object->SetLocalScale({boomBelly(-side), scale.y * sail, scale.z}); break;
    case SailType::latin:
    case SailType::none: break;
  }
}

// Damage.

void Sail::TakeDamage() {
  checkDamageTime = Time::Now() + Random::Range(0.3f, 0.7f);
  // A reference into the ship's pool, so what one sail takes is gone for the others. With 0.3
  // pending and a state of 0.2, the sail takes 0.2 and leaves 0.1.
  float& pending = ship->sailDamage[size_t(back)];
  if (pending <= 0 || state <= 0) return;
  const float taken = std::min(pending, state);
  state -= taken;
  pending -= taken;
  if (state < kTornBelow) ShowTorn();
}

void Sail::ShowTorn() {
  if (!materialDamaged) return;
  // Set before SetSailSymbol, which reads it to choose the torn cloth, and after the null check,
  // because that choice dereferences the material.
  currMaterialDamaged = true;
  Wear(*materialDamaged);
  if (currSailSymbol)
    SetSailSymbol(currSailSymbol, currSailSymbolColor1, currSailSymbolColor2);
  else if (materialNormal->Has("_ColorS1"))
    CopyModelEmblem();
  ShowCondition();
}

float Sail::RepairSail(float amount) {
  if (state >= 1) return amount;
  // A state of 0.7 offered 0.5 uses 0.3 and hands back 0.2.
  const float used = std::min(1 - state, amount);
  state += used;
  if (state < kMendedFrom) {
    ShowCondition();
  } else {
    currMaterialDamaged = false;
    if (currSailSymbol)
      SetSailSymbol(currSailSymbol, currSailSymbolColor1, currSailSymbolColor2);
    else
      r->SetMaterial(materialNormal);
  }
  return amount - used;
}

void Sail::ShowCondition() {
  Material& cloth = *r->OwnMaterial();
  // The condition is the alpha of the cloth: a state of 0.6 gives 0.6.
  cloth.SetColor(WithAlpha(cloth.GetColor(), std::min(state, 1.0f)));
}

// Emblems.

/// Changes to a copy of the material, dyed like the sail's own.
void Sail::Wear(const Material& material) {
  // A copy, because the torn and catalogue materials are shared and must not take on one sail's
  // dye or emblem.
  r->SetMaterial(material.Copy());
  r->OwnMaterial()->SetColor(materialNormal->GetColor());
}

void Sail::CopyModelEmblem() {
  Material& cloth = *r->OwnMaterial();
  for (const char* colour : {"_ColorS1", "_ColorS2"}) cloth.SetColor(colour, materialNormal->GetColor(colour));
  cloth.SetTexture("_SymTex", materialNormal->GetTexture("_SymTex"));
  CopyEmblemPlacement(*materialNormal, cloth);
}

void Sail::SetSailSymbol(const SailSymbol* symbol, Color color1, Color color2) {
  // Remembered even when null, so that ShowTorn and RepairSail can paint the sail again after
  // changing its cloth.
  currSailSymbol = symbol;
  currSailSymbolColor1 = color1;
  currSailSymbolColor2 = color2;
  const SailSymbolsData& catalogue = *SailSymbolsData::Instance();
  const bool square = sailType == SailType::square, painted = symbol && symbol->texture;
  const Material& withEmblem = *(square ? catalogue.materialSymbolSquare : catalogue.materialSymbolTrapez);
  const Material& plain = *(square ? catalogue.materialDefaultSquare : catalogue.materialDefaultTrapez);
  // Damage outranks the emblem's own material; the emblem is then laid over whichever cloth was
  // chosen.
  Wear(currMaterialDamaged ? *materialDamaged : painted ? withEmblem : plain);
  if (painted) {
    Material& cloth = *r->OwnMaterial();
    if (symbol->haveColor1) cloth.SetColor("_ColorS1", color1);
    if (symbol->haveColor2) cloth.SetColor("_ColorS2", color2);
    cloth.SetTexture("_SymTex", symbol->texture);
    CopyEmblemPlacement(withEmblem, cloth);
  }
  if (currMaterialDamaged) ShowCondition();
}

void Sail::RestoreOriginalSailMaterial() {
  // A torn sail keeps its torn cloth and only the emblem on it changes: to the model's own, or to
  // the empty texture if the model's material has no `_ColorS1`.
  if (!currMaterialDamaged)
    r->SetMaterial(materialNormal);
  else if (materialNormal->Has("_ColorS1"))
    CopyModelEmblem();
  else
    r->OwnMaterial()->SetTexture("_SymTex", SailSymbolsData::Instance()->materialEmptySymbolTexture);
}
