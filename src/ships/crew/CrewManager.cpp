/*
 * Peoples a ship's deck and thins the figures out as her crew falls. A start task places the
 * helmsman, then gathers gunners and the model's own sailors under one root, merges their meshes
 * and only then lets the updates run. After that the helmsman is switched every frame, while the
 * others are recounted about once a second. The order of the shared list decides who disappears
 * first.
 */
#include "ships/crew/CrewManager.h"

#include "engine/render/Renderer.h"
#include "sea/camera/CameraMovement.h"
#include "sea/weapons/Cannon.h"
#include "ships/Ship.h"
#include "ships/crew/Sailor.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "ui/settings/MUI_data.h"
#include "world/meshes/MergeMesh.h"

COMPONENT(CrewManager, FIELDS(ship, standingCrew));

namespace {

constexpr int kHelmsmanFigure = 2, kStandingFigure = 3;
constexpr float kFirstUpdateSeconds = 2;
constexpr float kHelmsmanBehindMetres = 0.5f;
constexpr float kGunnerBehindMetres = 0.6f;
constexpr float kGunnerStepMetres = 0.5f;
constexpr float kGunnerTurnDegrees = 10;
constexpr float kBroadsideAlignment = 0.77f;
constexpr float kAnyCrewFromQuality = 0.1f, kAllCrewsFromQuality = 0.8f;

Object* SpawnFigure(int index, Vec3 position, Quat rotation, Object* parent) {
  return Templates::Spawn(fmt::format("Sailors/prefabs/pSailor_HI_{}", index + 1), position, rotation, parent);
}

void Dress(Object& figure, int clothes) {
  const std::shared_ptr<Material> material = CrewManager::SailorMaterial(clothes);
  for (Renderer* part : figure.GetAllInChildren<Renderer>()) part->SetMaterial(material);
}

}  // namespace

std::shared_ptr<Material> CrewManager::SailorMaterial(int index) {
  return Material::Load(fmt::format("Sailors/SailorMat_{}", index + 1));
}

void CrewManager::DressAtRandom(Object& figure) { Dress(figure, Random::Range(0, kMaterialCount)); }

void CrewManager::OnCreated() { time = Time::Now() + kFirstUpdateSeconds; }

Task CrewManager::StartYielded() {
  // In base or town `ready` stays false, so no figures are placed and the updates do nothing.
  if (Player::IsInBaseOrTown()) co_return;
  if (!ship) ship = object->GetInParents<Ship>();
  if (!ship) {
    DestroyComponent();
    co_return;
  }
  co_await Frames(3);  // the batteries are mounted
  PlaceHelmsman();
  root = Object::Create("Crew", object);
  root->Add<MergeMesh>();
  PlaceGunners();
  GatherDeckSailors();
  // Hiding starts at the end of the list. Unshuffled, the deck sailors, who are added last, would
  // all go before the first gunner.
  Shuffle();
  root->Require<MergeMesh>().MergeMeshNow();
  UpdateCrew();
  ready = true;
}

void CrewManager::PlaceHelmsman() {
  const Vec3 place = object->Position() - object->Forward() * kHelmsmanBehindMetres;
  helmsman = SpawnFigure(kHelmsmanFigure, place, object->Rotation(), object->Parent());
  DressAtRandom(*helmsman);
}

void CrewManager::PlaceGunners() {
  int clothes = Random::Range(0, kMaterialCount);
  for (const Cannon* cannon : ship->object->GetAllInChildren<Cannon>()) {
    if (cannon->inWall) continue;
    Object* gunner = PlaceGunner(*cannon->object);
    // A step of 1 to 3 among 7 cannot return to the same clothes: 5 plus 3 is 8, which wraps to 1.
    clothes = (clothes + Random::Range(1, 4)) % kMaterialCount;  // never those of the man beside him
    Dress(*gunner, clothes);
    sailors.push_back(gunner);
  }
}

Object* CrewManager::PlaceGunner(const Object& gun) {
  const bool stands = Random::Range(0, 8) == 0 && standingCrew;
  const int figure = stands ? kStandingFigure : Random::Range(0, 2);
  const Vec3 place = gun.Position() - gun.Forward() * kGunnerBehindMetres * gun.LocalScale().z;
  Object* gunner = SpawnFigure(figure, place, gun.Rotation(), root);

  // The last turn is shared by all ships. Two other values remain to be drawn, so the loop ends.
  const int previous = sailorAngle;
  while (sailorAngle == previous) sailorAngle = Random::Range(-1, 2);
  const float turn = float(sailorAngle);
  gunner->RotateInWorld(kUp, kGunnerTurnDegrees * turn);
  // Only a gunner who faces within about 40 degrees of either beam steps up. A turn of 1 moves him
  // half a metre forward and half a metre to the gun's left; a turn of 0 leaves him behind it.
  if (std::abs(Dot(gunner->Forward(), ship->object->Right())) > kBroadsideAlignment)
    gunner->Move((gun.Forward() * std::abs(turn) - gun.Right() * turn) * kGunnerStepMetres);
  return gunner;
}

void CrewManager::GatherDeckSailors() {
  for (const Sailor* sailor : ship->object->GetAllInChildren<Sailor>(true)) {
    if (sailor->ship && sailor->ship != ship) continue;
    DressAtRandom(*sailor->object);
    sailor->object->SetParent(root);
    sailor->object->SetActive(true);
    sailors.push_back(sailor->object);
  }
}

void CrewManager::Shuffle() {
  const int count = int(sailors.size());
  for (int i = 0; i < count; ++i) {
    const int first = Random::Range(0, count);
    const int second = Random::Range(0, count);
    std::swap(sailors[size_t(first)], sailors[size_t(second)]);
  }
}

void CrewManager::Update() {
  if (!ready) return;
  // He is not in `sailors`, so the count below never hides him. On a ship without the player he
  // goes when the crew reaches zero.
  SetActive(helmsman, ship->IsControlled() ? !CameraMovement::FirstPersonMode() : ship->manifest->GetCrew() > 0);
  if (time >= Time::Now() && !CameraMovement::IsSpyglassChanged()) return;
  // The remainder keeps the sign of x, so the wait lies between 0.3 and 1.7 seconds; x = 10 gives
  // 1.2.
  time = Time::Now() + 1 + std::fmod(object->Position().x, 0.7f);  // spreads the ships over the frames
  UpdateCrew();
  UpdateVisibility();
}

void CrewManager::UpdateCrew() {
  if (crew == ship->manifest->GetCrew()) return;
  crew = ship->manifest->GetCrew();
  // Rounded down: 13 figures at a condition of 0.5 leave 6.
  const int due = TruncateToInt(ship->CrewCondition() * float(sailors.size()));
  bool changed = false;
  for (size_t i = 0; i < sailors.size(); ++i) {
    const bool shown = int(i) < due;
    changed |= sailors[i]->IsActiveSelf() != shown;
    sailors[i]->SetActive(shown);
  }
  if (changed) root->Require<MergeMesh>().ShowActive();
}

void CrewManager::UpdateVisibility() {
  const float quality = MUI_data::GetFloat(eSlider::graphicsQuality);
  const bool watched = CameraMovement::spyglass || ship->IsControlled();
  // At a quality of 0.5 the controlled ship shows her crew, and so do the others while the
  // spyglass is up.
  root->SetActive(!CameraMovement::LOD2(root->Position()) &&
                  quality >= (watched ? kAnyCrewFromQuality : kAllCrewsFromQuality));
}
