/*
 * Shows a message in a box that sizes itself to the text, then hands the player's answer to the
 * scene controller. Cover, when wanted, runs before Show and remembers the windows it put away;
 * Show picks buttons and label and fits the plates around them. The box ends in one of two ways:
 * Dismiss brings back what was covered and sends the answer, while Withdraw drops both.
 */
#include "sea/controller/MessageBoxView.h"

#include <utility>

#include "engine/render/Text.h"
#include "sea/camera/LockGameInput.h"
#include "sea/controller/Mission_UI.h"
#include "ui/UI.h"
#include "ui/hints/IngameUI.h"
#include "ui/settings/MUI_data.h"

COMPONENT(MessageBoxView, MESSAGES(Dismiss));

namespace {

/// Beside the text, and above and below it together, buttons included.
constexpr Vec2 kMargin{1.6f, 2.7f};
constexpr float kNarrowest = 9;  // Two buttons must fit.
// Added to width and height as a whole, so half of it shows on each side.
constexpr float kFrameWidth = 1.05f;
/// The camera sees 10.
constexpr float kTallestOnScreen = 9.6f;

void SizePlate(Object& plate, Vec2 size, float centreY) {
  plate.SetLocalScale(Vec3(size, 1));
  plate.Send("Calculate");
  plate.SetLocalPosition(WithY(plate.LocalPosition(), centreY));
}

}  // namespace

void MessageBoxView::Cover(const std::vector<Ref<Object>>& windows) {
  covering = true;
  for (Object* window : windows) {
    // Windows already off are passed over, or Dismiss would open them. A second Cover before the
    // box is closed therefore adds to the list without losing the first windows.
    if (!window || !window->IsActiveSelf()) continue;
    covered.emplace_back(window);
    window->SetActive(false);
  }
}

void MessageBoxView::Show(const std::string& message, const Layout& layout) {
  object->SetLocalScale(kOne);
  object->SetActive(true);
  ShowButtons(layout);

  Object* centred = object->Find("Text");
  Object* leftAligned = object->Find("Text_LeftAligned");
  centred->SetActive(layout.centred);
  leftAligned->SetActive(!layout.centred);
  Text& label = (layout.centred ? centred : leftAligned)->Require<Text>();
  UI::SetText(&label, message);
  FitAround(label, layout.centred);
}

void MessageBoxView::ShowButtons(const Layout& layout) {
  // Each layout has its own set of buttons, told apart by suffix. A swapped question takes "3"
  // whether or not the HUD is hidden; swapped means nothing without a question.
  const std::string_view set = layout.question && layout.swapped ? "3" : layout.hudHidden ? "" : "2";
  for (std::string_view kind : {"Close", "Yes", "No"}) {
    for (std::string_view suffix : {"", "2", "3"}) {
      Object* button = object->Find(fmt::format("Button{}{}", kind, suffix));
      const bool closes = kind == "Close";
      SetActive(button, suffix == set && closes != layout.question);
      if (closes) UI::SetKey(button, layout.ok ? "tOK" : "tClose");
    }
  }
}

void MessageBoxView::FitAround(Text& label, bool centred) {
  const Vec2 text = label.LocalBounds().Size();
  if (!centred) label.object->SetLocalPosition(WithX(label.object->LocalPosition(), -text.x / 2));

  // Text of 5 by 1 gives a sheet of 9 by 3.7, the width being raised from 6.6 to the minimum.
  const Vec2 sheet(std::max(text.x + kMargin.x, kNarrowest), text.y + kMargin.y);
  SizePlate(*object->Find("Bkg"), sheet, sheet.y / 2);
  SizePlate(*object->Find("Frame"), sheet + kFrameWidth, sheet.y / 2);

  // Text 12 high makes a sheet of 14.7 and 15.75 with the frame, so the scale is at most 9.6 /
  // 15.75, about 0.61. The sheet starts at the box's origin and grows upwards, hence the shift
  // down by half its scaled height.
  const float scale = std::min(MUI_data::scale, kTallestOnScreen / (sheet.y + kFrameWidth));
  object->SetLocalPosition(WithY(object->LocalPosition(), -sheet.y / 2 * scale));
  object->SetLocalScale({scale, scale, 1});
}

void MessageBoxView::Withdraw() {
  object->SetActive(false);
  covered.clear();
  covering = false;
}

void MessageBoxView::Dismiss(const std::string& answer) {
  object->SetActive(false);
  for (Object* window : std::exchange(covered, {})) SetActive(window, true);
  // A window that closed itself and left a box behind counts on the box to bring the HUD back.
  if (std::exchange(covering, false) && !LockGameInput::IsLockedInputKeys()) IngameUI::Show();
  Mission_UI::inst->object->SendRequired(answer);
}
