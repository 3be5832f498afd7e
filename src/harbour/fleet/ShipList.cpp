/*
 * Grows a list by cloning a hidden line, and empties it again when the screen is disabled. Each
 * line keeps a manifest, feeds its health bar from it and recolours its background every frame.
 */
#include "harbour/fleet/ShipList.h"

#include "engine/render/Renderer.h"
#include "sea/camera/CameraMovement.h"
#include "sea/command/ShipControl.h"
#include "sea/hud/Ship_HP_bar.h"
#include "ships/Ship.h"
#include "ui/UI.h"

namespace {

constexpr Color kUnselectedLine = Rgb(0.84f, 0.82f, 0.78f);

}  // namespace

void ShipList::OnDisabled() {
  ClearLines();
  CameraMovement::moveEnabled = true;
}

Object* ShipList::AddLine() {
  Object* added = linePrefab->Clone(linePrefab->Parent());
  added->name = fmt::format("Line{}", line.size());
  // The count before this line is added sets its place: with a height of 40 the third line hangs
  // 80 below the prefab.
  added->SetLocalPosition(linePrefab->LocalPosition() - kUp * (height * float(line.size())));
  added->SetActive(true);
  UI::ContentsChanged(added);
  line.emplace_back(added);
  return added;
}

void ShipList::ClearLines() {
  for (Object* old : line) {
    if (!old) continue;
    old->SetActive(false);
    old->Destroy();
  }
  line.clear();
}

void ShipListLine::SetManifest(ManifestPtr item) {
  m = std::move(item);
  if (m->ship) {
    shipHP->SetShip(m->ship);
  } else {
    shipHP->SetShipManifest(m.get());
  }
}

void ShipListLine::Center() {
  if (m->ship) ShipControl::SelectShip(m->ship);
}

void ShipListLine::Update() {
  // Testing `m->ship` first keeps a line without a ship from matching when no ship is selected, as
  // both would be null.
  if (m)
    bkg->OwnMaterial()->SetColor("_Color", m->ship && m->ship == ShipControl::GetShip() ? kWhite : kUnselectedLine);
}
