/*
 * Turns the server's text for a gift into a GiftItem and back, and bundles gifts by giver for the
 * offer. An item that cannot be used leaves the mode at none, which GiftShelf::Items filters out.
 */
#include "lobby/gifts/GiftsFromPlayer.h"

#include "engine/core/Encoding.h"
#include "frame/server/CloudSave_Utils.h"
#include "lobby/menu/PlayerNames.h"
#include "state/fleet/StrangersPapers.h"

namespace {

void ReadItem(GiftItem& gift, const std::string& item) {
  // The first equals sign parts name and value, so the padding at the end of a Base64 value stays
  // whole.
  const size_t equals = item.find('=');
  if (equals == std::string::npos) return;
  const std::string value = Str::Trim(item.substr(equals + 1));
  if (Str::EqualsIgnoreCase(Str::Trim(item.substr(0, equals)), "gold")) {
    gift.goldValue = Str::ParseInt(value).value_or(0);
    if (gift.goldValue > 0) gift.mode = eGiveGiftMode::gold;
  } else {
    // Whatever is not gold is tried as a ship, and counts as one only if her papers can be read.
    gift.shipSave = CloudSave_Utils::DecodeBase64(value);
    if (ReadStrangersPapers(gift.shipSave)) gift.mode = eGiveGiftMode::ship;
  }
}

}  // namespace

GiftItem GiftItem::Parse(const std::string& entry) {
  GiftItem gift;
  // Kept word for word, because the shelf finds a gift again by this text.
  gift.entry = entry;
  for (const auto& [name, value] : CloudSave_Utils::ParseKeysAssignedValues(entry, ',')) {
    const std::string key = Str::ToUpper(name);
    if (key == "ID") gift.gift_id = Str::ParseInt(value).value_or(0);
    if (key == "GIVER_ID") gift.giver_id = Str::ParseInt(value).value_or(0);
    if (key == "ITEM") ReadItem(gift, value);
    if (key == "MESSAGE") gift.message = PlayerNames::OneLine(CloudSave_Utils::DecodeBase64(value));
  }
  return gift;
}

std::string GiftItem::ItemText() const {
  return mode == eGiveGiftMode::gold ? fmt::format("gold={}", goldValue) : "ship=" + Encoding::ToBase64(shipSave);
}

std::vector<GiftsFromPlayer> GiftsFromPlayer::Group(const std::vector<GiftItem>& gifts) {
  std::vector<GiftsFromPlayer> groups;
  for (const GiftItem& gift : gifts) {
    // A full group is passed over, so seven gifts from one giver make a group of five and one of
    // two.
    const auto open = std::ranges::find_if(groups, [&](const GiftsFromPlayer& group) {
      return group.giver_id == gift.giver_id && group.items.size() < kMostItems;
    });
    GiftsFromPlayer& group = open != groups.end() ? *open : groups.emplace_back();
    group.giver_id = gift.giver_id;
    // The first message that is not empty speaks for the whole group.
    if (group.message.empty()) group.message = gift.message;
    group.items.push_back(gift);
  }
  return groups;
}
