#pragma once

#include "engine/Engine.h"

/// What every screen does to its widgets. Each of these does nothing for null, and works on hidden
/// objects too.
namespace UI {

/// Shows the text as given, and has it wrapped, cut or shrunk to its box.
void SetText(Text* label, std::string_view text);
/// The same, for the first text on or below an object: a label, or the caption of a button.
void SetText(Object* widget, std::string_view text);
/// Shows the translation of a text key.
void SetKey(Text* label, std::string_view key);
void SetKey(Object* widget, std::string_view key);
/// Has a text laid out again after its `text` was assigned.
void TextChanged(Text& label);
void SetColor(Text* label, std::string_view paletteName);

/// A disabled button looks faded and cannot be pressed.
void SetEnabled(Object* button, bool enabled);
/// Switches the "Selected" mark of a tab, a list row or a slot.
void SetSelected(Object* widget, bool selected);
/// Changes the picture of an icon, or of the "Icon" below a button. Takes what `icon=` takes in content.
void SetIcon(Object* widget, std::string_view icon);
/// Fills a progress bar, from 0 to 1.
void SetProgress(Object* bar, float fraction);
/// Makes a click on the button run `action`, in place of an action given earlier in this way.
void OnClick(Object* button, std::function<void()> action);

/// Tells the clipped list around an object, if there is one, to measure and clip its contents again.
void ContentsChanged(Object* item);
/// The product of the local scales of an object's ancestors.
Vec2 ParentScale(const Object& object);

// For `Component::Verify`. An empty name passes.

void VerifyKey(const Component& user, std::string_view key);
void VerifyMessage(const Component& user, const Object* target, std::string_view message);

}  // namespace UI
