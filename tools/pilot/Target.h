#pragma once

#include "Script.h"

class Text;

/// Something on the screen, as a script names it: a quoted text or an object path.
///
/// A text matches wherever it is shown, whole or in part, however it is wrapped. A path names active
/// objects, and may skip levels: "Shop/Buy" is any Buy somewhere below a Shop.
class Target {
public:
  explicit Target(Words& words);

  /// Those whose text matches whole come first.
  std::vector<Object*> Find() const;
  bool IsShown() const { return !Find().empty(); }
  /// Where a click would reach it; nothing when it is hidden, covered or off the screen.
  std::optional<Vec2> ClickPoint() const;
  /// The same, but a failure says why.
  Vec2 RequireClickPoint() const;
  const std::string& Name() const { return name; }

private:
  bool isText;
  std::string name;
};

/// Where the pointer should go: a target, or two numbers that are fractions of the screen from its bottom left.
Vec2 ReadPoint(Words& words);

/// The text without its line breaks.
std::string OneLine(std::string_view text);

/// A text of a screen, and the part of it that shows, in pixels.
struct Caption {
  const Text* text;
  Vec2 min, max;
  float lineHeight;
  bool scrolls;
};

/// The texts of the screens that nothing covers.
std::vector<Caption> Captions();

/// Prints every text that is not covered, and everything that a click would reach.
void PrintScreenContents();

struct Clickable {
  Object* object;
  Vec2 point;
};

/// Everything on the screens that a click would reach.
std::vector<Clickable> Clickables();
