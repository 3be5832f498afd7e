/*
 * Counts the enabled windows that block the keys or the camera, and lets a held press suspend both
 * blocks. Enabling raises the shared counters and disabling lowers them, while the press sets one
 * shared flag that overrides both.
 */
#include "sea/camera/LockGameInput.h"

#include "engine/input/Input.h"
#include "ui/input/MUI_Input.h"
#include "ui/scroll/MUI_Scroll.h"

COMPONENT(LockGameInput, FIELDS(lockInputKeys, lockCamera));
COMPONENT(ClickUnlockGameCamera, FIELDS(disableScroll), MESSAGES(Down));

namespace {

void Release(int& counter, std::string_view name) {
  if (counter == 0) return Log::Error("{} - Something wrong", name);
  --counter;
}

}  // namespace

void LockGameInput::OnEnabled() {
  if (lockInputKeys) ++lockedInputKeysCounter;
  if (lockCamera) ++lockedCameraCounter;
}

void LockGameInput::OnDisabled() {
  if (lockInputKeys) Release(lockedInputKeysCounter, "lockedInputKeysCounter");
  if (lockCamera) Release(lockedCameraCounter, "lockedCameraCounter");
}

void ClickUnlockGameCamera::Down() { SetDown(true); }

void ClickUnlockGameCamera::ReleaseDown() { SetDown(false); }

void ClickUnlockGameCamera::Update() {
  if (Input::Touches().empty() && !Input::IsHeld(Key::Mouse0) && !MUI_Input::drag) ReleaseDown();
}

void ClickUnlockGameCamera::SetDown(bool pressed) {
  // Only a change passes, so an idle area, which calls this every frame, cannot clear the flag
  // another has set.
  if (down == pressed) return;
  down = pressed;
  LockGameInput::SetUnlockedByClick(pressed);
  if (disableScroll) disableScroll->scrollDisabled = pressed;
}
