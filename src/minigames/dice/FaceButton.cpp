/*
 * Picks a face by moving the texture window on the button's material.
 */
#include "minigames/dice/FaceButton.h"

#include "engine/render/Renderer.h"

void FaceButton::Show(Renderer& button, int face) {
  constexpr Vec2 kPicture{0.125f, 0.5f};
  button.object->SetActive(true);
  // Scale first, then offset: face 3 starts at 3 * 0.125 = 0.375.
  button.OwnMaterial()->SetVector("_MainTex_ST", Vec4(kPicture, float(face) * kPicture.x, kPicture.y));
  Tint(button, kWhite);
}

void FaceButton::Tint(Renderer& button, Color tint) { button.OwnMaterial()->SetColor(tint); }
