#include "ui/hints/Message.h"

#include <utility>

#include "engine/render/Text.h"
#include "frame/components/SceneHelpers.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/settings/MUI_data.h"

COMPONENT(Message, FIELDS(text, bkg));

namespace {

constexpr Vec2 kPadding{0.5f, 0.2f};
/// The local height of the text's top; a port has its name above it.
constexpr float kTopAtSea = 5.2f;
constexpr float kTopInPort = 4.2f;

}  // namespace

void Message::OnCreated() {
  inst = this;
  HideMarker(object);
  myParent = object->Parent();
  Hide();
}

void Message::Show(std::string_view line, float seconds) {
  if (!inst) return;
  inst->time = Time::Now() + seconds;
  SetActive(inst->text, true);
  SetActive(inst->bkg, true);
  UI::SetText(inst->text, line);
  inst->updateBkg = true;
}

void Message::Hide() {
  if (!inst) return;
  SetActive(inst->text, false);
  SetActive(inst->bkg, false);
}

void Message::ScopeOn() {
  if (inst && inst->myParent && inst->object->Parent() == inst->myParent) {
    inst->object->SetParent(inst->myParent->Parent());
  }
}

void Message::ScopeOff() {
  if (inst) inst->object->SetParent(inst->myParent);
}

void Message::LateUpdate() {
  if (std::exchange(updateBkg, false)) FitBackground();
  if (time < Time::Now()) Hide();
}

void Message::FitBackground() {
  const Vec2 size = text->LocalBounds().Size() * text->object->LocalScale();
  bkg->SetLocalScale(Vec3(size + kPadding, 1));
  bkg->Send("Calculate");
  const float top = Player::IsInBaseOrTown() ? kTopInPort : kTopAtSea;
  object->SetLocalPosition(WithY(object->LocalPosition(), top - size.y * MUI_data::scale / 2));
  object->SetLocalScale(Vec3(MUI_data::scale));
}
