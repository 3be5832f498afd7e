/*
 * Throws a die as a physical body and reads its face from the way it lies. A throw or shake clears
 * the lock; IsReady then waits until the die is slow and flat enough, and can store the face in
 * readyResult, which Result prefers to a new reading. LateUpdate keeps the shadow on the floor,
 * and contacts sound according to their force.
 */
#include "minigames/dice/Dice.h"

#include "engine/audio/SoundSource.h"
#include "engine/physics/Physics.h"
#include "ui/settings/MUI_data.h"

COMPONENT(Dice, FIELDS(max, shadow));

namespace {

// Speeds, in units a second.
constexpr float kRestingSpeed = 0.05f;
constexpr float kQuietestKnock = 0.6f;
constexpr float kLoudestKnock = 5;
/// How far the shadow falls beside the die, for each unit of its height.
constexpr Vec3 kShadowSlant{0.35f, 0, -0.2f};
constexpr float kShadowHeight = 0.004f;

// The sign of z decides which way the die flies. With 1.5 to 5, it leaves at 3 to 10 units a
// second along z, as the whole vector is doubled.
Vec3 RandomThrow(float leastZ, float mostZ) {
  const float x = Random::Range(-0.4f, 0.0f);
  const float y = Random::Range(-2.0f, 0.5f);
  const float z = Random::Range(leastZ, mostZ);
  return 2.0f * Vec3(x, y, z);
}

}  // namespace

void Dice::OnCreated() {
  rb = &object->Require<Body>();
  Init();
}

void Dice::Throw() {
  readyResult = -1;
  object->SetActive(true);
  object->SetPosition(pos);
  // Three random angles would not do: they favour two faces, and a short roll does not even that out.
  object->SetRotation(Random::Rotation());
  rb->velocity = RandomThrow(1.5f, 5);
}

void Dice::ThrowBack() {
  // Throw clears the lock and sets place and rotation; only the velocity is then replaced.
  Throw();
  rb->velocity = RandomThrow(-5, -1.5f);
}

void Dice::Shake() {
  // A die that has been put away keeps its locked face.
  if (!object->IsActive()) return;
  readyResult = -1;
  const float x = Random::Range(-0.5f, 0.5f);
  const float z = Random::Range(-0.5f, 0.5f);
  rb->velocity = {x, 1, z};
}

bool Dice::IsReady(bool stop) {
  if (readyResult > 0) return true;
  const int face = ReadFace();
  if (face == 0 || Length(rb->velocity) > kRestingSpeed) return false;
  if (stop) readyResult = face;
  return true;
}

int Dice::Result() const { return readyResult > 0 ? readyResult : ReadFace(); }

bool Dice::LockIfReady(std::span<const Ref<Dice>> group) {
  // All are asked before any is locked, or one die would be fixed while another still rolls and
  // may knock it over.
  if (!std::ranges::all_of(group, [](Dice* die) { return die->IsReady(false); })) return false;
  for (Dice* die : group) die->IsReady(true);
  return true;
}

int Dice::ReadFace() const {
  // Opposite faces add up to seven, so three axes are enough: if Right points down, the face on
  // top is 7 - 5 = 2.
  constexpr int kOppositesSum = 7;
  const std::pair<Vec3, int> faces[] = {{object->Up(), 1}, {object->Right(), 5}, {object->Forward(), 3}};
  for (const auto& [axis, face] : faces) {
    if (axis.y >= max) return face;
    if (axis.y <= -max) return kOppositesSum - face;
  }
  return 0;
}

void Dice::LateUpdate() {
  if (!shadow) return;
  const Vec3 centre = object->Position();
  // At a height of 2 the shadow lies 0.7 along x and -0.4 along z from the die, and closes in as
  // the die comes down.
  shadow->SetPosition(WithY(centre + kShadowSlant * centre.y, kShadowHeight));
  shadow->SetRotation(kNoRotation);
}

void Dice::OnContactEnter(const Contact& contact) {
  auto* knock = object->Get<SoundSource>();
  // Only the speed into the surface counts, so a die that slides along makes no knock.
  const float speed = std::abs(Dot(contact.relativeVelocity, contact.normal));
  if (!knock || speed < kQuietestKnock || !MUI_data::Get(eCheck::soundInterface)) return;
  // A knock at 2.5 gives a force of 0.5 and a pitch of 1.05; harder knocks are louder and deeper,
  // up to kLoudestKnock.
  const float force = Clamp01(speed / kLoudestKnock);
  knock->volume = force * MUI_data::GetFloat(eSlider::volumeInterface);
  knock->pitch = Lerp(1.2f, 0.9f, force);
  knock->Play();
}
