#pragma once

#include "cloud/account/CloudSave_UserSession.h"
#include "lobby/gifts/GiftsFromPlayer.h"

/// Gifts that the server has handed over for good and that now exist only on this device: those the player has not
/// answered yet, and those he has refused but the server has not taken back. Each account has its own two shelves, in
/// the preferences; the caller saves them, so that a gift leaves its shelf in the same write as it enters the save.
class GiftShelf {
public:
  /// Without an account's name behind it, the key of gifts that are left to the next account.
  static constexpr const char* kUnanswered = "GiftsUnanswered";

  // Of the account that is logged in now, or of the one with this `AccountKey`.
  static GiftShelf Unanswered(const std::string& account = CloudSave_UserSession::AccountKey());
  static GiftShelf Refused(const std::string& account = CloudSave_UserSession::AccountKey());

  std::vector<GiftItem> Items() const;
  void Add(const GiftItem& gift) const;
  void Remove(const GiftItem& gift) const;

private:
  GiftShelf(std::string_view name, const std::string& account);

  std::string key;
};
