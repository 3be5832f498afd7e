#pragma once

#include "engine/Engine.h"

/// Changes the scene, directly or by way of the progress scene, whose component this also is.
/// Going to the main menu or coming back from a match is the moment for a full-screen ad.
class LoadingLevel : public Component {
public:
  static inline const std::string levelStart = "start";
  static inline const std::string levelGame = "sea";
  static inline const std::string levelMainMenu = "mainmenu";
  static inline const std::string levelLoading = "loading";
  static inline const std::string levelMultiplayer = "MultiStart";
  static inline const std::string levelShipsBook = "ShipsBook";

  // For the progress scene.
  static inline std::string levelToLoad;
  static inline bool loadAsync = false;

  Ref<Object> progressGroup;
  Ref<Object> progressBar;  ///< A quad whose material takes "_ProgressPos".

  /// `callback` runs once: when the progress scene gives way, or, for a direct load, at once and
  /// so before the new scene exists.
  static void LoadLevel(const std::string& level, bool async, std::function<void()> callback = {},
                        bool backFromMultiplayer = false);

  void Start() override;
  void Update() override;
  void OnDestroyed() override;

private:
  static void RunCallback();

  static inline std::function<void()> callbackLoaded;
  bool loading = false;
};
