/*
 * When back or Enter is pressed, the first of these components to update claims the press through
 * the shared handledBackTime, finds the button with the smallest z, and sends the click to that
 * one, which need not be itself.
 */
#include "ui/buttons/MUI_backButton.h"

#include "ui/input/MUI_Input.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/sound/MUI_Sound.h"

COMPONENT(MUI_backButton, FIELDS(soundNum, enter));

void MUI_backButton::OnEnabled() { shownTime = Time::Real(); }

void MUI_backButton::Update() {
  const bool back = KeyboardShortcuts::WasPressed(MUI_Input::backKeyCode);
  const bool enter = KeyboardShortcuts::WasPressed(Key::Return) || KeyboardShortcuts::WasPressed(Key::KeypadEnter);
  if (!(back || enter) || handledBackTime == Time::Real()) return;
  // Stamped before the click goes out, so another button's update in the same frame leaves this
  // press alone.
  handledBackTime = Time::Real();

  const auto depth = [](const MUI_backButton* button) { return button->object->Position().z; };
  MUI_backButton* front = std::ranges::min(Scene::FindComponents<MUI_backButton>(), {}, depth);
  // A notice that this very key has brought up, by sending a form, stays to be read.
  if (!back && (front->shownTime == Time::Real() || !front->enter)) return;
  if (soundNum >= 0) MUI_Sound::Play(soundNum);
  front->object->Send("Click");
}
