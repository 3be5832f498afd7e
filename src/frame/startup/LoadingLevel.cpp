/*
 * Loads a scene directly or through the progress scene. The request lies in static fields because
 * the component that carries it out belongs to the progress scene and does not exist yet when
 * LoadLevel is called.
 */
#include "frame/startup/LoadingLevel.h"

#include <utility>

#include "engine/render/Renderer.h"
#include "store/ads/AdsManager.h"

COMPONENT(LoadingLevel, FIELDS(progressGroup, progressBar));

void LoadingLevel::LoadLevel(const std::string& level, bool async, std::function<void()> callback,
                             bool backFromMultiplayer) {
  levelToLoad = level;
  loadAsync = async;
  callbackLoaded = std::move(callback);
  if (Str::EqualsIgnoreCase(level, levelMainMenu) || backFromMultiplayer) AdsManager::ShowFullScreenAd();

  Scene::Load(async ? levelLoading : level);
  if (!async) RunCallback();
}

void LoadingLevel::Start() {
  if (!loadAsync) SetActive(progressGroup, false);
}

void LoadingLevel::Update() {
  // Marks the load as begun, so later frames just move the bar.
  if (!std::exchange(loading, true)) {
    loadAsync ? Scene::LoadAsync(levelToLoad) : Scene::Load(levelToLoad);
  }
  if (loadAsync && progressBar)
    progressBar->Require<Renderer>().OwnMaterial()->SetFloat("_ProgressPos", Scene::LoadProgress());
}

void LoadingLevel::OnDestroyed() { RunCallback(); }

void LoadingLevel::RunCallback() {
  // Emptied before the call, so the callback cannot run twice and may itself store a new one
  // through LoadLevel.
  if (const auto callback = std::exchange(callbackLoaded, {})) callback();
}
