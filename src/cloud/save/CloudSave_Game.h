#pragma once

#include "cloud/save/CloudSave_GameInterface.h"

/// This game's side of the account screens and the cloud save.
class CloudSave_Game : public CloudSave_GameInterface {
public:
  static inline const std::string gameID = "Galleonix";
  static inline const std::string gameVersion = "1.0.0.0";

  static bool IsCloudEnabled();
};
