#pragma once

#include "engine/Engine.h"
#include "ui/colour/eColorSetupMaterial.h"

struct GameConditionResult;

/// The testers' tools: who is a tester, screenshots in every test resolution and language, and a
/// few actions to bind to buttons.
class TestingHelper : public Component {
public:
  static inline Ref<TestingHelper> instance;
  static inline eColorSetupMaterial currForceWeatherType = eColorSetupMaterial::_none_;

  eColorSetupMaterial forceWeatherType = eColorSetupMaterial::_none_;
  bool uiHidden = false;  ///< Without texts on screen, one language is enough for a series.

  /// Testers play without the fairness rating and the penalty for leaving a match.
  static bool IsTestAccountLogged();
  /// The tools are offered to testers, and to anyone in developer mode.
  void GameCondition_CanShowTools(GameConditionResult& condition) const;

  void Start() override;
  void Update() override;

  void NextResolution();
  void PrepareScreenShotNum() { ++screenNum; }
  void TakeScreenshot();
  Task TakeScreenshotAllRes();
  void LoadNextLanguage();
  Task TestHttps();
  void TestRandomSymbols(bool all);

private:
  static inline int screenNum = 0;
};
