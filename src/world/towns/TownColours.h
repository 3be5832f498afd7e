#pragma once

#include "engine/Engine.h"
#include "state/factions/eParty.h"

/// Gives the town in the scene the roofs and lime wash of the nation whose port it is. Others keep tiles and whitewash.
class TownColours : public Component {
public:
  struct Custom {
    eParty party{};
    Color roof = kClear;  ///< The alpha is the share of the roofs that take it.
    Color wall = kClear;  ///< A tint, with its strength in the alpha.
  };

  std::vector<Custom> customs;

private:
  void Start() override;
  void OnDisabled() override;
};
