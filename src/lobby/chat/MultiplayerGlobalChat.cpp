/*
 * Joins one public chat room, keeps its recent lines and player count, and tells the open keyboard
 * window when either changes. OpenChat empties the old state, shows a window and connects; the
 * network then calls back with counts and messages. A message passes from ChatCallback, through
 * the translator unless it is the player's own, to AddLine, and the window reads the result back
 * through the getters. CloseChat cancels the keyboard, disconnects and returns control to the
 * session.
 */
#include "lobby/chat/MultiplayerGlobalChat.h"

#include "cloud/account/CloudSave_UserSession.h"
#include "lobby/chat/GoogleTranslator.h"
#include "lobby/chat/MultiplayerGlobalChatScreenKeyboard.h"
#include "lobby/menu/PlayerNames.h"
#include "net/rooms/TMGNet.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"

COMPONENT(MultiplayerGlobalChat, FIELDS(session, chatKeyboard, chatInputKeyboard), MESSAGES(CloseChat));

namespace {

/// Far more than a window shows.
constexpr size_t kKeptLines = 100;
/// With the clan's tag between its marks.
constexpr int kLongestName = MultiplayerConfig::maxNameLength + MultiplayerConfig::clanTagLengthMax + 2;

}  // namespace

void MultiplayerGlobalChat::OpenChat() {
  // Cleared before the window is switched on, so that it opens on an empty room and not on the
  // lines of the last visit.
  chatLines.clear();
  playersOnChatCount = 0;
  SetActive(ChatScreenKeyboard::showInputOnlyKeyboard ? chatInputKeyboard : chatKeyboard, true);

  session->CreateNetworking();
  if (!TMGNet::instance || NetConfig::chatRoomPorts.empty()) return;
  currentRoomPort = NetConfig::chatRoomPorts.front();
  // The room's callbacks may come after this component is gone, so they hold a Ref and test it
  // before each call.
  const Ref<MultiplayerGlobalChat> chat = this;
  TMGNet::instance->ConnectToChatRoom(
      currentRoomPort, CloudSave_UserSession::logged_account_id, PlayerNames::OwnWithClan(),
      [chat](int port, int count) {
        if (chat) chat->ChangedPlayersCallback(port, count);
      },
      [chat](int port, uint32_t playerId, const std::string& playerName, const std::string& text) {
        if (chat) chat->ChatCallback(port, playerId, playerName, text);
      });
}

void MultiplayerGlobalChat::CloseChat() {
  if (auto* keyboard = ShownKeyboard()) keyboard->CancelKeyboard();
  if (TMGNet::instance) TMGNet::instance->DisconnectFromChat();
  session->OnBackFromGlobalChat();
}

void MultiplayerGlobalChat::SendChat(const std::string& text) {
  if (TMGNet::instance) TMGNet::instance->SendTextToChatRoom(text);
}

void MultiplayerGlobalChat::ChangedPlayersCallback(int port, int count) {
  if (port != currentRoomPort) return;
  playersOnChatCount = count;
  if (auto* keyboard = ShownKeyboard()) keyboard->UpdatePlayersCount();
}

void MultiplayerGlobalChat::ChatCallback(int port, uint32_t playerId, const std::string& playerName,
                                         const std::string& text) {
  if (port != currentRoomPort) return;
  const std::string name = PlayerNames::OneLine(playerName, kLongestName);
  const std::string heard = PlayerNames::OneLine(text);
  if (playerId == CloudSave_UserSession::logged_account_id) return AddLine(name, heard);  // Anybody can claim to be he.
  const Ref<MultiplayerGlobalChat> chat = this;
  // The line is added when the translation arrives, so lines can appear in another order than they
  // were sent. If translation fails, the original text is shown.
  GoogleTranslator::Translate(heard, [chat, name, heard](bool ok, const std::string& translated) {
    if (chat) chat->AddLine(name, ok ? translated : heard);
  });
}

void MultiplayerGlobalChat::AddLine(const std::string& playerName, const std::string& text) {
  // With 100 lines held, the oldest goes before the new one is added, so the list stays at 100.
  if (chatLines.size() >= kKeptLines) chatLines.erase(chatLines.begin());
  chatLines.push_back(playerName + ": " + text);
  if (auto* keyboard = ShownKeyboard()) keyboard->OnReceivedMultiplayerChat();
}

MultiplayerGlobalChatScreenKeyboard* MultiplayerGlobalChat::ShownKeyboard() const {
  // Asks which window is active and not the setting that OpenChat read, so a setting changed
  // meanwhile does not matter.
  for (MultiplayerGlobalChatScreenKeyboard* keyboard : {chatKeyboard, chatInputKeyboard}) {
    if (keyboard->object->IsActive()) return keyboard;
  }
  return nullptr;
}
