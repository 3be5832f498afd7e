#pragma once

#include "engine/Engine.h"

/// Logs in behind the menu and keeps the cloud copy of the save up to date.
class CloudSave_Controller : public Component {
public:
  /// Created on first use.
  static CloudSave_Controller* Instance();
  static void ResetLastSendTime();

  bool IsLoggingIn() const;
  void TrySendChangedLocalSave();
  void TrySendDeletedSave();
};
