#pragma once

#include "engine/Engine.h"

/// Tells the player, in whatever scene he is, that his game could not be saved and why, and tries again until it is.
/// Before he sets sail it also tells him that the career he had cannot be read.
class SaveTrouble : public Component {
public:
  Ref<Object> notice;
  Ref<Text> text;

  /// Why the last save failed, in the player's language.
  static std::string Reason();
  void LanguageChanged();

private:
  void OnCreated() override;
  void Update() override;
  void Tell(std::error_code trouble);
  void ShowNotice(const std::string& words);

  static inline Ref<SaveTrouble> instance;
  std::error_code told;
  bool careerLost = false;
  double nextTry = 0;
};
