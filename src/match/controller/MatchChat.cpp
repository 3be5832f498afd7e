/*
 * Sends the local player's chat to all, or to each member of his team in turn, and takes in what
 * arrives. A received line is named from the roster, and other players' text is cut to one line
 * and translated before ReceiveChat stores it. From there it goes to the session if there is one,
 * otherwise to the mission's UI.
 */
#include "lobby/chat/GoogleTranslator.h"
#include "lobby/menu/PlayerNames.h"
#include "match/controller/Sending.h"
#include "net/chat/ChatFrames.h"
#include "net/session/MultiplayerSession.h"
#include "sea/controller/Mission_UI.h"

void MultiplayerGame::SendChat(const std::string& chat, bool teamOnly) {
  const MultiplayerPlayer* local = GetLocalPlayer();
  if (!local) return;
  const auto sendTo = [&](auto target) {
    Send<NetMessage::eMsg_Chat>(target, localPlayerNum, GetNameWithClan(local), chat, teamOnly);
  };
  if (!teamOnly) return sendTo(SendTarget::All);
  for (const auto& player : players) {
    if (player->team == local->team) sendTo(player->networkNum);
  }
}

void MultiplayerGame::Receive_Chat(int senderNum, std::string, std::string text, bool teamOnly) {
  const std::string nameWithClan = GetNameWithClan(FindPlayer(senderNum));  // Not what he calls himself here.
  if (senderNum == localPlayerNum) return ReceiveChat(nameWithClan, text, teamOnly);
  text = PlayerNames::OneLine(text, ChatFrames::max_body_length);
  // The translation may arrive after the match has gone, so the callback tests this handle before
  // using it.
  const Ref<MultiplayerGame> match = this;
  GoogleTranslator::Translate(text, [=](bool ok, const std::string& translation) {
    if (match) match->ReceiveChat(nameWithClan, ok ? translation : text, teamOnly);
  });
}

void MultiplayerGame::ReceiveChat(const std::string& from, const std::string& chat, bool teamOnly) {
  // The two lists share their indexes, so each line needs exactly one flag.
  chatLines.push_back(from + ": " + chat);
  chatLinesForTeamOnly.push_back(teamOnly);
  if (MultiplayerSession::instance) return MultiplayerSession::instance->OnReceivedSessionChat(chat);
  Mission_UI::OnReceivedMultiplayerChat(chat, teamOnly);
}
