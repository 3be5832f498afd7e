/*
 * Gives menu screens a common way to run one web request and to speak through the session's
 * message boxes. A screen starts a request with WaitFor or WaitBehindBoxFor; its callbacks call
 * StopWaiting, either themselves or through OnFailure, before they act. The session may be empty,
 * so screens that also serve in port must not use the boxes there.
 */
#include "lobby/menu/MultiplayerScreen.h"

#include <utility>

#include "net/session/MultiplayerSession.h"
#include "net/web/MultiplayerWWW.h"
#include "ui/text/Trl.h"

COMPONENT(MultiplayerScreen, FIELDS(session), MESSAGES(OnBack));

void MultiplayerScreen::OnBack() { session->SwitchToStartScreen(true); }

// An override has to call this, or a request could answer a hidden screen.
void MultiplayerScreen::OnDisabled() {
  if (request) request->CancelRequest();
  StopWaiting();
}

void MultiplayerScreen::WaitFor(MultiplayerWWW* newRequest) {
  if (request) request->CancelRequest();
  request = newRequest;
}

void MultiplayerScreen::WaitBehindBoxFor(MultiplayerWWW* newRequest) {
  WaitFor(newRequest);
  infoBoxId = session->ShowInfoBox(Trl::Get("tNetClanProcessingWWWRequest"));
}

void MultiplayerScreen::StopWaiting() {
  request = nullptr;
  // The id is reset to -1 as it is read, so a second call hides nothing.
  if (const int box = std::exchange(infoBoxId, -1); box >= 0 && session) session->HideInfoBox(box);
}

MultiplayerScreen::OnError MultiplayerScreen::OnFailure(std::function<void()> action) {
  return [this, action](MultiplayerWWWErrorCode error) {
    // Comes before the action, which may start a new request.
    StopWaiting();
    Log::Warning("{}: {}", Class().name, EnumName(error));
    if (action) action();
  };
}

MultiplayerScreen::OnError MultiplayerScreen::TellOnFailure() {
  return OnFailure([this] { TellFailed(); });
}

void MultiplayerScreen::Tell(const std::string& text, std::function<void()> whenClosed) const {
  session->ShowMessageBox(text, MultiMessageBoxButtons::Close, [whenClosed](bool) {
    if (whenClosed) whenClosed();
  });
}

void MultiplayerScreen::TellFailed() const { Tell(Trl::Get("tNetWWWRequestResultGenericError")); }

void MultiplayerScreen::TellDone(std::function<void()> whenClosed) const {
  Tell(Trl::Get("tNetWWWRequestResultGenericOK"), std::move(whenClosed));
}

void MultiplayerScreen::Ask(const std::string& question, std::function<void()> onYes) const {
  session->ShowMessageBox(question, MultiMessageBoxButtons::Yes_No, [onYes](bool yes) {
    // Unlike whenClosed above, onYes must not be empty; it is called untested.
    if (yes) onYes();
  });
}
