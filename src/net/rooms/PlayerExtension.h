#pragma once

#include "engine/Engine.h"

struct RoomPlayer;

/// What a player tells the others of a room about himself, besides name and account.
namespace PlayerExtension {

// For the local player.
void SetClanId(uint32_t clanId);
void SetClanTag(const std::string& clanTag);
void SetCustomParams(const std::vector<std::string>& customParams);
void Reset();

// 0 or empty for what the player has not published.
uint32_t GetClanId(const RoomPlayer& player);
std::string GetClanTag(const RoomPlayer& player);
std::vector<std::string> GetCustomParams(const RoomPlayer& player);

}  // namespace PlayerExtension
