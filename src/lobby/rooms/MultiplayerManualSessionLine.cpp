/*
 * Fills the three text rows of one room from its published properties. Show decodes the match
 * configuration, builds each phrase with MatchTexts and joins those that apply; a phrase that does
 * not apply is left empty and drops out together with its dash.
 */
#include "lobby/rooms/MultiplayerManualSessionLine.h"

#include "engine/render/Text.h"
#include "lobby/menu/PlayerNames.h"
#include "lobby/rooms/MatchTexts.h"
#include "net/rooms/NetSessionInfo.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "ui/UI.h"

COMPONENT(MultiplayerManualSessionLine, FIELDS(line1, line2, line3));

void MultiplayerManualSessionLine::Show(const NetSessionInfo& info) {
  using namespace MatchTexts;
  constexpr std::string_view kDash = "  -  ";
  const auto config = MultiplayerSession::GetSessionConfigFromCustomParams(info.GetParam(NetSessionInfo::matchConfig));
  const bool sailing = config.gameType != eMultiGameType::eMultiGameTypeBattleships;
  // 0 stands for no ship, either in battleships or when the host has not sent one, and the ship's
  // phrase is then left out.
  const int shipId = sailing && config.localPlayerShip ? config.localPlayerShip->id : 0;

  // Both texts were written by the host's game. Each is cut to its own limit before they are
  // joined, so a long name cannot push out the clan tag.
  const std::string host = MultiplayerConfig::AddClanToName(
      PlayerNames::OneLine(info.GetParam(NetSessionInfo::hostName), MultiplayerConfig::maxNameLength),
      PlayerNames::OneLine(config.localPlayerClanTag, MultiplayerConfig::clanTagLengthMax));
  const std::string ship = shipId != 0 ? Labelled("tNetSessionsLabelShipType", ShipType(shipId)) : "";
  const std::string game = Join({GameType(config.gameType), Lineup(config)}, " ");
  const std::string time = HasTimeLimit(config.gameType) ? Labelled("tNetTimeLimitLabel", TimeLimit(config)) : "";
  const std::string places = fmt::format("{}/{}", info.playersCount, info.maxPlayersCount);

  // The list hides lines that have no room, so a line that gets one must be switched on again.
  object->SetActive(true);
  UI::SetText(line1, Join({Labelled("tNetSessionsLabelHostName", host), ship}, kDash));
  UI::SetText(line2, Join({Labelled("tNetSessionsLabelGameType", game), Flags(config)}, kDash));
  // Battleships leaves out the number of places.
  UI::SetText(line3, Join({time, sailing ? Labelled("tNetSessionsLabelPlayers", places) : ""}, kDash));
}
