#pragma once

#include "engine/core/Enum.h"
#include "engine/core/Math.h"

/// The point of a block of text that lies at its object's position.
ENUM(TextAnchor, topLeft, top, topRight, left, center, right, bottomLeft, bottom, bottomRight);
/// How the lines of a block line up; `automatic` follows the anchor.
ENUM(TextAlignment, automatic, left, center, right);
ENUM(FontStyle, regular, bold, italic);

/// How a text looks. Lengths are local units for a `Text` and pixels in the overlay.
struct TextStyle {
  /// The height of a line. Capitals are about 0.58 of it, and an average letter 0.4 of it wide.
  float size = 0.4f;
  /// The step from line to line, as a multiple of `size`.
  float lineSpacing = 1;
  Color color{1};
  TextAnchor anchor = TextAnchor::center;
  TextAlignment alignment = TextAlignment::automatic;
  FontStyle font = FontStyle::regular;
  /// A rim round the letters and a soft shadow under them; transparent for none.
  Color outline{0};
  Color shadow{0};

  bool operator==(const TextStyle&) const = default;
};
