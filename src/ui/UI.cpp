/*
 * Gives screens one way to change texts, icons, bars and buttons, found by component or by the
 * name of a child. Texts given directly and by key both end in one helper, which stores the source
 * for later translation and asks for a new layout only when the words differ. Null widgets are
 * passed over. The Verify functions report wrong keys and messages instead of changing anything.
 */
#include "ui/UI.h"

#include "engine/render/Text.h"
#include "engine/render/Texture.h"
#include "ui/buttons/ClickActions.h"
#include "ui/buttons/MUI_click_Effect.h"
#include "ui/scroll/MUI_ClippedScroll.h"
#include "ui/text/MUI_cut_TextArea.h"
#include "ui/text/MUI_setup_LineBreak.h"
#include "ui/text/MUI_setup_TextArea.h"
#include "ui/text/Translate.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_InputText.h"

namespace {

Text* LabelOf(Object* widget) { return widget ? widget->GetInChildren<Text>(true) : nullptr; }

/// `source` takes the place of the key that the label was written with, which would otherwise come back.
void Show(Text& label, std::string_view text, std::string_view source) {
  // Done before the comparison below, because the same words may now come from another source.
  if (auto* translate = label.object->Get<Translate>()) translate->oryginalText = source;
  // Spares the layout when nothing changes, so screens can set their texts again and again.
  if (label.text == text) return;
  label.text = text;
  UI::TextChanged(label);
}

}  // namespace

void UI::SetText(Text* label, std::string_view text) {
  if (label) Show(*label, text, text);
}

void UI::SetText(Object* widget, std::string_view text) {
  // An input field keeps its text itself, so it is asked before the first label below the object
  // is looked for.
  if (auto* field = widget ? widget->Get<MUI_InputText>() : nullptr) return field->SetText(text);
  SetText(LabelOf(widget), text);
}

void UI::SetKey(Text* label, std::string_view key) {
  if (label) Show(*label, Trl::Get(key), key);
}

void UI::SetKey(Object* widget, std::string_view key) { SetKey(LabelOf(widget), key); }

void UI::TextChanged(Text& label) {
  Object& object = *label.object;
  if (object.IsActive()) {
    object.Send("TextChanged");
    return;
  }
  // Messages do not reach a hidden object, but its text must be right when it is shown.
  if (auto* lineBreak = object.Get<MUI_setup_LineBreak>()) lineBreak->TextChanged();
  if (auto* cut = object.Get<MUI_cut_TextArea>()) cut->TextChanged();
  if (auto* area = object.Get<MUI_setup_TextArea>()) area->TextChanged();
}

void UI::SetColor(Text* label, std::string_view paletteName) {
  const std::optional<Color> color = Content::PaletteColor(paletteName);
  // Reported even when the label is null, so a wrong colour name does not go unnoticed.
  if (!color) return Log::Error("the palette has no colour \"{}\"", paletteName);
  if (label) label->color = *color;
}

void UI::SetEnabled(Object* button, bool enabled) {
  if (auto* effect = button ? button->Get<MUI_click_Effect>() : nullptr) effect->SetEnabled(enabled);
}

void UI::SetSelected(Object* widget, bool selected) {
  if (widget) SetActive(widget->Find("Selected"), selected);
}

void UI::SetIcon(Object* widget, std::string_view icon) {
  if (!widget) return;
  Object* part = widget->Find("Icon");
  Renderer& renderer = (part ? part : widget)->Require<Renderer>();
  // A slash marks the path of a texture, which is put on the renderer's own material; a name
  // without one is looked up as an icon.
  if (Str::Contains(icon, "/")) {
    renderer.OwnMaterial()->SetTexture("_MainTex", Texture::Load(icon));
  } else {
    renderer.SetIcon(icon);
  }
}

// The bar itself is filled if it has no child named Fill. A fraction outside the range is clamped,
// so 1.3 shows a full bar.
void UI::SetProgress(Object* bar, float fraction) {
  if (!bar) return;
  Object* fill = bar->Find("Fill");
  (fill ? fill : bar)->Require<Renderer>().OwnMaterial()->SetFloat("_progress", Clamp01(fraction));
}

void UI::OnClick(Object* button, std::function<void()> action) {
  if (!button) return;
  // An existing component is reused, so a second call replaces the action and does not add
  // another.
  auto* click = button->Get<MUI_click_Action>();
  (click ? click : button->Add<MUI_click_Action>())->action = std::move(action);
}

void UI::ContentsChanged(Object* item) {
  if (auto* list = item ? item->GetInParents<MUI_ClippedScroll>() : nullptr) list->ContentsChanged();
}

// An object without a parent gets a scale of 1.
Vec2 UI::ParentScale(const Object& object) { return object.Parent() ? Vec2(object.Parent()->WorldScale()) : Vec2(1); }

void UI::VerifyKey(const Component& user, std::string_view key) {
  if (!key.empty() && !Trl::Has(key)) user.ReportProblem(fmt::format("there is no text \"{}\"", key));
}

void UI::VerifyMessage(const Component& user, const Object* target, std::string_view message) {
  // A null target or an empty message passes, as neither would be sent.
  if (target && !message.empty() && !target->Understands(message)) {
    user.ReportProblem(fmt::format("\"{}\" has no component that takes \"{}\"", target->name, message));
  }
}
