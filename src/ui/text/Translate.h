#pragma once

#include "engine/Engine.h"

/// Shows the translation of a key on its object's text, and again after a change of language.
class Translate : public Component {
public:
  /// The key. When empty it is taken from the text.
  std::string oryginalText;

  void TranslateText();
  /// For a text that has just been given a new key.
  void TranslateFromStart();
  void OnPrepareScreenshot() { TranslateText(); }
  /// Every `Translate` of the scene, active or not. Whoever composes a text hears "LanguageChanged".
  static void TranslateAll();

  void Verify() const override;

private:
  void Start() override { TranslateText(); }
};
