#pragma once

#include "ui/hints/Message.h"

class Ship;

/// Tells a player who sees no board button why it is missing.
class BoardingHints {
public:
  /// When he lies alongside an enemy who has not struck, or could throw his grapnels from there.
  void ExplainDefiance(const Ship& ship);
  /// When he is `distance` from a ship that he could board, and would have to lie still within `reach`.
  void ExplainApproach(const Ship& ship, bool isStill, float distance, float reach);
  /// An enemy alongside him has struck.
  static void CallAboard(Ship& prize);

private:
  void Explain(const char* key, float secondsToNext, Message::Test isTrue);

  std::map<std::string_view, double> explained;  ///< By text: when it may be shown again.
};
