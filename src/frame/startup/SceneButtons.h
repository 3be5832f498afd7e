#pragma once

#include "engine/Engine.h"

/// A button that loads a scene at once.
class MUI_click_LoadScene : public Component {
public:
  std::string sceneName;

  void Click();
};

/// A button that fades the screen out and then loads a scene.
class MUI_click_LoadScene_Fade : public Component {
public:
  std::string sceneName;
  float fadeTime = 1;

  void Click();

private:
  Task FadeAndLoad();

  bool busy = false;
};

/// The button that starts a trip: it fades out behind a hint, shows an ad when the trip allows
/// one, and loads the scene.
class MUI_click_LoadScene_Progress_Fade : public Component {
public:
  std::string sceneName;
  float fadeTime = 1;
  bool async = false;
  bool showLoadingText = true;

  void Click();

private:
  Task FadeAndLoad();

  bool busy = false;
};

/// A button that ends the game.
class MUI_click_ApplicationQuit : public Component {
public:
  void Click();
};
