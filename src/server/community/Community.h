#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "server/accounts/Accounts.h"

struct Server;

/// What players share through the web server. Replies are blocks of "KEY=value,..." in which whatever a player
/// wrote is Base64, so that it cannot pose as a marker. Dates are UTC, in the sortable form.
namespace Community {

void InstallPlayers(Server& server);
void InstallClans(Server& server);
void InstallScores(Server& server);
void InstallTournaments(Server& server);
void InstallGifts(Server& server);

/// "<NAME>content</NAME>"
std::string Block(std::string_view name, std::string_view content);
std::string Result(std::string_view name);
std::string MomentText(int64_t moment);
/// By e-mail address, or by account id in decimal.
std::optional<Account> FindPlayer(Server& server, const std::string& account);

/// Notes that wait for a player until the game has shown them.
enum class MessageType { invitation = 2, invitationAnswer = 3, removedFromClan = 4 };
void SendMessage(Server& server, const Account& sender, int64_t receiver, MessageType type, int64_t clan,
                 std::string_view detail);

struct Clan {
  int64_t id = 0;
  std::string tag, name, publicLink, privateLink;
  /// The member of longest standing: the founder, until he leaves.
  int64_t leader = 0;
  int memberCount = 0;
};

std::optional<Clan> ClanOf(Server& server, int64_t account);

/// The kinds of match that have a board: ship tiers 1 to 6, racing, battleships, royale and port attack.
inline constexpr int kLastScoreType = 10;

/// The board that counts a match of this type towards the running tournament; any type for 0.
std::optional<std::string> TournamentBoard(Server& server, int type = 0);

}  // namespace Community
