#pragma once

#include "engine/Engine.h"

/// The line on which an account screen tells of progress and trouble.
class CloudSave_InfoMessage : public Component {
public:
  Ref<Text> text;
  Ref<Object> warningIcon;
  Color textColorInfo{1, 1, 1, 1};
  Color textColorWarning{0.8f, 0, 0, 1};

  /// An empty text hides the line.
  void ShowText(const std::string& txt, bool warning);
  const std::string& GetText() const { return shown; }
  bool IsWarning() const { return isWarning; }

private:
  /// As it was before wrapping.
  std::string shown;
  bool isWarning = false;
};
