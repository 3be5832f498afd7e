#pragma once

#include "engine/Engine.h"

/// The window of the sea scene's message box. It fits itself around its text, and is out of the way again before the
/// answer is given, since an answer may open the next box.
class MessageBoxView : public Component {
public:
  struct Layout {
    bool question = false;
    bool hudHidden = false;
    bool swapped = false;  ///< No stands where Yes usually does.
    bool ok = false;       ///< The single button says OK instead of Close.
    bool centred = true;
  };

  /// Puts the windows away until the box is closed.
  void Cover(const std::vector<Ref<Object>>& windows);
  void Show(const std::string& message, const Layout& layout);
  /// Closes the box and forgets what it covered.
  void Withdraw();
  /// Closes the box, then sends the message to the scene controller.
  void Dismiss(const std::string& answer);

private:
  void ShowButtons(const Layout& layout);
  void FitAround(Text& label, bool centred);

  std::vector<Ref<Object>> covered;
  bool covering = false;
};
