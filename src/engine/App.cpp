#include "engine/App.h"

#include <SDL.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <thread>

#include "engine/CloseRequest.h"
#include "engine/ShowProblem.h"
#include "engine/audio/Audio.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/SdlInput.h"
#include "engine/physics/Physics.h"
#include "engine/render/Graphics.h"
#include "engine/render/Screen.h"
#include "engine/render/gl/Window.h"
#include "engine/scene/Hooks.h"
#include "engine/scene/RunningTask.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"
#include "engine/services/DataFolderClaim.h"
#include "engine/services/Prefs.h"

namespace {

using Clock = std::chrono::steady_clock;

/// Enough for the game, and for those who play with him, while nobody sees it.
constexpr int kHiddenFrameRate = 30;
constexpr int kRequestsToEnd[]{SIGHUP, SIGINT, SIGTERM};

App::Options opened;
std::optional<DataFolderClaim> dataFolderClaim;
std::atomic<bool> quitting = false;

/// Closing the terminal that he started the game from closes the game too, unless it was told to live on. Nor does it
/// keep a computer waiting that shuts down. SDL, which comes later, would take the other two for clicks on the X.
void QuitOnSignals() {
  for (const int signal : kRequestsToEnd) {
    if (std::signal(signal, [](int) { App::Quit(); }) == SIG_IGN) std::signal(signal, SIG_IGN);
  }
}

/// When the display goes away, its library ends the program. What belongs to the display would then wait for it for
/// ever.
void EndWithoutDisplay() {
  if (!dataFolderClaim) return;
  Prefs::Save();
  std::_Exit(EXIT_FAILURE);
}

/// What he did last is saved as the game closes, when no window is left to tell him in. He can make room as long as he
/// reads this, so a computer that shuts down must not take it from him.
void TellOfFailedSave() {
  for (const int signal : kRequestsToEnd) std::signal(signal, SIG_IGN);
  ShowProblem("Galleonix could not save your game: " + Prefs::Trouble().message() + ".");
  Prefs::Save();
}

// Losing focus is not a pause: two games on one desktop must both keep running.
void PumpEvents() {
  for (SDL_Event event; SDL_PollEvent(&event);) {
    if (event.type == SDL_QUIT) {
      CloseRequest::Make();
    } else if (event.type == SDL_APP_WILLENTERBACKGROUND || event.type == SDL_APP_DIDENTERFOREGROUND) {
      Hooks::PauseChanged(event.type == SDL_APP_WILLENTERBACKGROUND);
    } else if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) {
      Hooks::FocusChanged(true);
    } else if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
      Hooks::FocusChanged(false);
    }
    SdlInput::Translate(event);
  }
}

void Simulate() {
  Hooks::StartNewComponents();
  if (Time::Delta() > 0) {
    Physics::Step(Time::Delta());
    RunningTask::ResumeDue(RunningTask::Moment::afterPhysicsStep);
    Hooks::StartNewComponents();
  }
  Hooks::Update();
  Hooks::StartNewComponents();
  RunningTask::ResumeDue(RunningTask::Moment::afterUpdate);
  Hooks::StartNewComponents();
  Hooks::LateUpdate();
  Hooks::StartNewComponents();
  Scene::DestroyDoomed();
}

void FinishFrame() {
  Hooks::EndOfFrame();
  RunningTask::ResumeDue(RunningTask::Moment::endOfFrame);
  Scene::DestroyDoomed();
  Audio::Update();
  Scene::FinishPendingLoad();
}

}  // namespace

void App::Open(const Options& options) {
  dataFolderClaim.emplace();
  // Neither a file that the system lets grow no more nor a log that nobody reads any longer is the end of the game.
  for (const int complaint : {SIGXFSZ, SIGPIPE}) std::signal(complaint, SIG_IGN);
  opened = options;
  quitting = false;
  Screen::SetResolution(options.width, options.height, false);
  if (options.display == Display::none) return;
  if (options.display == Display::window) QuitOnSignals();
  Graphics::Open({.title = options.title, .headless = options.display == Display::offscreen});
  if (options.display == Display::offscreen) return;
  const Resolution size = Window::SizeFor(Window::Shown()->RoomOnDisplay(), Graphics::IsSoftware());
  Screen::SetResolution(size.width, size.height, false);
  std::atexit(EndWithoutDisplay);
  Audio::Open();
  SdlInput::Open();
}

void App::Step(double seconds, bool draw) {
  Time::BeginFrame(seconds);
  if (opened.display == Display::window) PumpEvents();
  Input::BeginFrame();
  Simulate();
  if (draw) Graphics::RenderFrame();
  FinishFrame();
}

void App::Run() {
  for (Clock::time_point previous = Clock::now(); !quitting;) {
    const Clock::time_point begun = Clock::now();
    const bool hidden = Window::Shown() && Window::Shown()->IsHidden();
    Step(std::chrono::duration<double>(begun - previous).count(), !hidden);
    previous = begun;
    const int frameRate = hidden ? kHiddenFrameRate : Screen::targetFrameRate;
    if (frameRate > 0) std::this_thread::sleep_until(begun + std::chrono::duration<double>(1.0 / frameRate));
  }
}

void App::Close() {
  Hooks::Quitting();
  Scene::Clear();
  Templates::Clear();
  Prefs::Save();
  Audio::Close();
  Input::Reset();
  Graphics::Close();
  if (opened.display == Display::window && Prefs::Trouble()) TellOfFailedSave();
  dataFolderClaim.reset();
}

void App::Quit() { quitting = true; }
bool App::IsQuitting() { return quitting; }
const std::vector<std::string>& App::Arguments() { return opened.arguments; }
