#pragma once

#include "engine/Engine.h"

/// The question between the end of the game and a captain at sea, with a stake on the table, or whose career could not
/// be saved, when he closes its window. Whoever closes it again means it.
class CloseWarning : public Component {
public:
  Ref<Object> question;
  Ref<Object> wayOut;   ///< A table's. It is hidden as long as there is something to lose.
  std::string atStake;  ///< There: the key of the question.

private:
  void OnEnabled() override;
  void Verify() const override;
  bool Ask();
  std::string Stake() const;
  std::string Warning() const;
};
