#pragma once

#include "engine/Engine.h"

/// The question between the end of the game and a captain at sea, with a stake on the table, or whose career could not
/// be saved, when he closes its window. Whoever closes it again means it, once he has had time to read.
class CloseWarning : public Component {
public:
  Ref<Object> question;
  Ref<Object> wayOut;   ///< A table's. It is hidden as long as there is something to lose.
  std::string atStake;  ///< There: the key of the question.

private:
  void OnEnabled() override;
  void Update() override;
  void Verify() const override;
  bool Ask();
  std::string Stake() const;
  std::string Warning() const;

  float readSeconds = 0;  ///< For so long he has had the question before him.
};
