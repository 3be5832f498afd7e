#pragma once

#include "engine/Engine.h"

/// Stops the player leaving port with no ship, or with more than he can command: it lays a button over the one that
/// would set sail, and writes the explanation which that button opens.
class NoMapInPort : public Component {
public:
  Ref<Object> blocker;
  Ref<Text> text, text2;

private:
  void OnEnabled() override { nextCheck = 0; }
  void Update() override;
  void Explain(int shipsReady, int shipsAllowed) const;

  double nextCheck = 0;  ///< Real seconds, because windows pause the game.
};
