#pragma once

#include "engine/Engine.h"

ENUM(MultiplayerWWWErrorCode, CloudSaveNotInitialized, CloudSaveNotLoggedIn, ErrorConnectingServer);

/// The server's verdict on a clan or message action. It sends these names.
ENUM(WWWReplyResult, Unknown, OK, CreateClan_TagAlreadyExist, GetClanInfo_ClanNotFound, ChangeClanConfig_ClanNotFound,
     ChangeClanConfig_PlayerNotOwner, LeaveClan_ClanNotFound, GetClanMembers_ClanNotFound, RemovePlayerFromClan_NoClan,
     RemovePlayerFromClan_ClanNotFound, RemovePlayerFromClan_NotClanOwner, RemovePlayerFromClan_PlayerNotInClan,
     SendInviteToClan_NoClan, SendInviteToClan_ClanNotFound, SendInviteToClan_NotClanOwner,
     SendInviteToClan_PlayerNotFound, SendInviteToClan_PlayerAlreadyInThisClan,
     SendInviteToClan_PlayerAlreadyInOtherClan, SendInviteToClan_ReachedMaximumNumberOfMembers,
     InviteToClanReply_PlayerAlreadyInThisClan, InviteToClanReply_PlayerAlreadyInOtherClan,
     InviteToClanReply_ClanNotFound, InviteToClanReply_ReachedMaximumNumberOfMembers);

/// One row of a leaderboard. On a board of clans, the id is the clan's and the name its tag.
struct LeaderboardScore {
  uint32_t account_id = 0;
  std::string playerName;
  int position = 0;  ///< 0 for one who is not ranked.
  int gamesCnt = 0;
  int points = 0;
};

/// A player's own figures on every board. Entries 1 to 10 are the leaderboard types.
struct PlayerScores {
  static constexpr int kTotal = 0;
  static constexpr int kTournament = 11;
  static constexpr int kMonthly = 12;

  std::vector<int> games = std::vector<int>(kMonthly + 1);
  std::vector<int> points = games;
  std::vector<int> positions = games;
};

/// A tournament, and the range of leaderboard types that take part in it. The server's dates are UTC.
struct TournamentInfo {
  int type = 0;  ///< -1 the last, 0 the current, 1 the next.
  int tournament_id = 0;
  std::string official_name;
  DateTime start_date = DateTime::UtcNow();
  DateTime end_date = DateTime::UtcNow();
  int min_type = 0;
  int max_type = 0;
  std::string prize_1, prize_2, prize_3;
  bool isactive = false;
  bool isfinished = false;
  std::vector<LeaderboardScore> leaderboard;
};

struct ClanInfo {
  uint32_t clan_id = 0;
  std::string tag;
  std::string name;
  std::string public_www;
  std::string private_www;  ///< Only members are told it.
  uint32_t owner_id = 0;
};

/// A message that the server keeps for the player until it is marked as received.
struct PlayerMessage {
  /// The parameters are a clan's id and its tag; in a reply the second is 1 for yes, 0 for no, -1 for "cannot".
  enum Type { inviteToClan = 2, inviteToClanReply = 3, removedFromClan = 4 };

  int id = 0;
  int type = 0;
  uint32_t sender_id = 0;
  std::string sender_name;
  std::vector<std::string> parameters;
  std::string message;
  DateTime add_date = DateTime::UtcNow();
};
