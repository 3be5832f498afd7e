#pragma once

#include <string>

/// Whose the career on this device is. It belongs to an account of one server: the save names the account, and the
/// preferences beside it the server.
namespace CareerOwner {

inline constexpr const char* kServerKey = "SaveGameServer";

/// Whoever is logged in owns it, or it belongs to nobody yet. What the server hands out waits for that.
bool IsLoggedIn();
/// The cloud holds another career of his, or one that has something which this lacks, and he has yet to choose between
/// the two. Until then nothing is handed out to this one, and the other stays.
bool HasRival();
/// Keeps that in mind for when he plays without logging in, though not for ever.
void RememberRival();
/// What the cloud holds, if anything, is this career, and ends with it.
bool SharesCloud();
/// As `CloudSave_UserSession::AccountKey` names him, also while nobody is logged in.
std::string AccountKey();

}  // namespace CareerOwner
