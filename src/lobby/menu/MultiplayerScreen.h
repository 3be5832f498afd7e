#pragma once

#include "engine/Engine.h"

class MultiplayerSession;
class MultiplayerWWW;
enum class MultiplayerWWWErrorCode;

/// A screen of the multiplayer menu, which the session controller switches on and off. It has at most one request to
/// the web server under way and cancels it when it is hidden, so the request's callbacks may capture `this`.
class MultiplayerScreen : public Component {
public:
  /// Empty for the few screens that also serve in port.
  Ref<MultiplayerSession> session;

  /// To the start screen, with the networking stopped.
  virtual void OnBack();

protected:
  using OnError = std::function<void(MultiplayerWWWErrorCode)>;

  void OnDisabled() override;

  bool IsWaiting() const { return request != nullptr; }
  void WaitFor(MultiplayerWWW* newRequest);
  /// The same, behind the box that asks for patience.
  void WaitBehindBoxFor(MultiplayerWWW* newRequest);
  /// The first thing a callback does.
  void StopWaiting();
  /// An error callback that stops waiting and logs, and then runs `action`.
  OnError OnFailure(std::function<void()> action = {});
  OnError TellOnFailure();

  /// Shows a message box with a Close button.
  void Tell(const std::string& text, std::function<void()> whenClosed = {}) const;
  void TellFailed() const;
  void TellDone(std::function<void()> whenClosed = {}) const;
  void Ask(const std::string& question, std::function<void()> onYes) const;

private:
  Ref<MultiplayerWWW> request;
  int infoBoxId = -1;
};
