#pragma once

#include "world/map/Location.h"

/// A base or town on the chart behind the multiplayer menu. It is only there to be seen.
class Location_MULTI : public Component {
public:
  std::string lName = "Town";
  eLoc type = eLoc::town;
  eParty party{};
  int area = 0;

  const std::string& GetName() const { return lName; }

private:
  void OnCreated() override;
  void OnEnabled() override;
};
