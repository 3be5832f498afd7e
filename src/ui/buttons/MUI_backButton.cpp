#include "ui/buttons/MUI_backButton.h"

#include "ui/input/MUI_Input.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/sound/MUI_Sound.h"

COMPONENT(MUI_backButton, FIELDS(soundNum));

void MUI_backButton::Update() {
  if (!KeyboardShortcuts::WasPressed(MUI_Input::backKeyCode) || handledBackTime == Time::Real()) return;
  handledBackTime = Time::Real();

  const auto depth = [](const MUI_backButton* button) { return button->object->Position().z; };
  MUI_backButton* front = std::ranges::min(Scene::FindComponents<MUI_backButton>(), {}, depth);
  if (soundNum >= 0) MUI_Sound::Play(soundNum);
  front->object->Send("Click");
}
