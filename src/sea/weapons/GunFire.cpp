/*
 * Grows and fades a flash, then switches its object off instead of destroying it. Since it may be
 * enabled again, OnEnabled resets what Update has changed.
 */
#include "sea/weapons/GunFire.h"

#include "engine/render/Renderer.h"

COMPONENT(GunFire, FIELDS(breakTime, startScale, grow1, grow2, fade));

namespace {

/// Between slowing and beginning to fade.
constexpr float kLingerSeconds = 0.05f;

}  // namespace

void GunFire::OnEnabled() {
  tr = &object->Require<Renderer>();
  scale = startScale;
  time = 0;
  // Read from the shared material, because Show writes the faded colour to the object's own.
  color = WithAlpha(tr->SharedMaterial()->GetColor(), 1);
  Show();
}

void GunFire::Update() {
  const float dt = Time::Delta();
  time += dt;
  scale += (time < breakTime ? grow1 : grow2) * dt;
  // At a fade of 2 this takes half a second; the clamp lets the test for 0 below succeed.
  if (time >= breakTime + kLingerSeconds) color.a = std::max(color.a - fade * dt, 0.0f);
  Show();
  if (color.a == 0) object->SetActive(false);
}

void GunFire::Show() {
  object->SetLocalScale(scale);
  tr->OwnMaterial()->SetColor(color);
}
