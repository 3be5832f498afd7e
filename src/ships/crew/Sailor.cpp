/*
 * Sets up three kinds of sailor figure: one looks for its ship among its parents, one is either
 * removed or dressed through `CrewManager`, and one fades between idling and walking.
 */
#include "ships/crew/Sailor.h"

#include "engine/render/Animation.h"
#include "ships/Ship.h"
#include "ships/crew/CrewManager.h"
#include "ui/settings/MUI_data.h"

COMPONENT(Sailor, FIELDS(ship));
COMPONENT(RandomSailorMaterial, FIELDS(gallowsBody));
COMPONENT(AnimatedSailor, MESSAGES(Walk, Stop));

namespace {

constexpr int kEmptyGallowsPercent = 25;
constexpr float kFiguresFromQuality = 0.8f;

}  // namespace

void Sailor::Start() {
  if (!ship) ship = object->GetInParents<Ship>();
  // Without a ship only this marker goes; the figure itself stays.
  if (!ship) DestroyComponent();
}

void RandomSailorMaterial::OnCreated() {
  // The draw runs from 0 to 99, so 24 removes the body and 25 keeps it.
  const bool absent = gallowsBody ? Random::Range(0, 100) < kEmptyGallowsPercent
                                  : MUI_data::GetFloat(eSlider::graphicsQuality) < kFiguresFromQuality;
  if (absent)
    object->Destroy();
  else
    CrewManager::DressAtRandom(*object);
}

void AnimatedSailor::OnCreated() { anim = object->Get<Animation>(); }

void AnimatedSailor::Start() {
  anim->SetSpeed("walk", 2);
  Stop();
}

void AnimatedSailor::Walk() { anim->CrossFade("walk", 0.1f); }

void AnimatedSailor::Stop() { anim->CrossFade("idle", 0.3f); }
