/*
 * Resets the session's shared state and converts account ids to and from the codes that players
 * type. A code packs a 4-bit checksum above a 28-bit id, is XORed with the configured mask and
 * written in base 26. Decoding takes the same steps backwards and accepts a code only if the
 * checksum fits.
 */
#include "cloud/account/CloudSave_UserSession.h"

#include "cloud/account/CloudSave_Config.h"
#include "engine/Engine.h"

namespace {

constexpr int kIdBits = 28;
constexpr uint32_t kLargestId = (1u << kIdBits) - 1;
constexpr uint32_t kLargestChecksum = 15;
constexpr uint32_t kCodeBase = CloudSave_UserSession::uidAlphabet.size();

}  // namespace

bool CloudSave_UserSession::IsEncryptionEstablished() { return !CloudSave_Config::useEncryption; }

std::string CloudSave_UserSession::AccountKey() { return fmt::format("{}_{}", server_id, logged_account_id); }

void CloudSave_UserSession::clearUser() {
  for (std::string* text : {&logged_email, &logged_password, &logged_player_name, &logged_clan_tag, &logged_ban_info,
                            &add_sku_items, &add_player_gifts, &active_tournament_info, &active_tournament_info_saved,
                            &active_challangesOfTheDay_info, &cloudSave}) {
    text->clear();
  }
  logged_account_id = logged_clan_id = 0;
  // The delay between saves, the login on entering the cloud and `server_id` are left as they are.
  newsletter_agree = cloudSaveReceived = cloudSaveUnread = false;
}

void CloudSave_UserSession::clearUserAndSession() {
  clearUser();
  session_id.clear();
}

uint32_t CloudSave_UserSession::GetAccountIDChecksum(uint32_t id) {
  if (id > kLargestId) {
    Log::Warning("Account ID too big");
    return 0;
  }
  // Adds the decimal digits and takes off 15 whenever the sum exceeds it, so that it fits four
  // bits. For 9999 it runs 9, 18 to 3, 12, 21 to 6. Any id but 0 ends between 1 and 15.
  uint32_t sum = 0;
  for (; id != 0; id /= 10) {
    sum += id % 10;
    if (sum > kLargestChecksum) sum -= kLargestChecksum;
  }
  return sum;
}

uint32_t CloudSave_UserSession::GetUIDFromAccountID(uint32_t id) {
  return (GetAccountIDChecksum(id) << kIdBits | (id & kLargestId)) ^ CloudSave_Config::accountCodeMask();
}

std::string CloudSave_UserSession::GetStringUIDFromAccountID(uint32_t id) {
  std::string code(uidLength, uidAlphabet.front());
  uint32_t value = GetUIDFromAccountID(id);
  // Fills from the right, and letters not reached stay "A": a value of 27 gives "AAAAABB". Seven
  // letters suffice, as 26^7 exceeds 2^32.
  for (auto letter = code.rbegin(); value != 0; ++letter, value /= kCodeBase) *letter = uidAlphabet[value % kCodeBase];
  return code;
}

bool CloudSave_UserSession::GetAccountIDFromStringUID(std::string_view suid, uint32_t& id) {
  id = 0;
  if (suid.size() != uidLength) return false;
  uint32_t value = 0;
  for (const char letter : Str::ToUpper(suid)) {
    const size_t digit = uidAlphabet.find(letter);
    if (digit == std::string_view::npos) return false;
    value = value * kCodeBase + uint32_t(digit);
  }
  // XOR with the same mask undoes itself, so a changed mask makes codes already given out
  // unreadable.
  value ^= CloudSave_Config::accountCodeMask();
  if (GetAccountIDChecksum(value & kLargestId) != value >> kIdBits) return false;
  id = value & kLargestId;
  return true;
}
