/*
 * Stores a shelf as one string in the preferences, with the server's text of each gift between
 * ITEM tags. The string is read afresh on every call and nothing is cached, so shelves made
 * separately for one account agree.
 */
#include "lobby/gifts/GiftShelf.h"

#include "engine/services/Prefs.h"
#include "frame/server/CloudSave_Utils.h"

namespace {

std::string Element(const GiftItem& gift) { return "<ITEM>" + gift.entry + "</ITEM>"; }

}  // namespace

GiftShelf::GiftShelf(std::string_view name, const std::string& account) : key(fmt::format("{}_{}", name, account)) {
  // It was once named for the account alone, whatever the server. One that names no account is left over.
  for (const std::string& old : {fmt::format("{}{}", name, account.substr(account.find('_'))), std::string(name)}) {
    if (!Prefs::HasKey(old)) continue;
    // What lay under the old key goes in front, so older gifts stay ahead of newer ones. With an
    // account such as "eu_12", the shelf GiftsRefused takes over "GiftsRefused_12" and then
    // "GiftsRefused".
    Prefs::SetString(key, Prefs::GetString(old) + Prefs::GetString(key));
    Prefs::DeleteKey(old);
  }
}

GiftShelf GiftShelf::Unanswered(const std::string& account) { return {kUnanswered, account}; }

GiftShelf GiftShelf::Refused(const std::string& account) { return {"GiftsRefused", account}; }

std::vector<GiftItem> GiftShelf::Items() const {
  std::vector<GiftItem> gifts;
  for (const std::string& entry : CloudSave_Utils::GetValuesInsideTags(Prefs::GetString(key), "ITEM")) {
    // Entries that nobody can take stay in the string but are not handed out.
    if (GiftItem gift = GiftItem::Parse(entry); gift.mode != eGiveGiftMode::none) gifts.push_back(std::move(gift));
  }
  return gifts;
}

void GiftShelf::Add(const GiftItem& gift) const { Prefs::SetString(key, Prefs::GetString(key) + Element(gift)); }

void GiftShelf::Remove(const GiftItem& gift) const {
  std::string shelf = Prefs::GetString(key);
  const std::string element = Element(gift);
  // The whole element must match, and one copy goes at a time; a gift that is not there changes
  // nothing.
  if (const size_t at = shelf.find(element); at != std::string::npos) shelf.erase(at, element.size());
  shelf.empty() ? Prefs::DeleteKey(key) : Prefs::SetString(key, shelf);
}
