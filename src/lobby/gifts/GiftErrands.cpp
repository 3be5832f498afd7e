// What the server's answers about gifts change in the game, whether or not anybody still waits for them.
#include "cloud/requests/Outbox.h"
#include "frame/server/CloudSave_Utils.h"
#include "lobby/gifts/GiftShelf.h"
#include "sea/command/ShipControl.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"

namespace {

bool IsOK(const std::string& reply) { return Str::ContainsIgnoreCase(reply, "<OK>"); }

void TakeFromPlayer(const GiftItem& gift) {
  const bool inMenu = !ShipControl::Instance();
  inMenu&& Player::HaveGameSave() ? void(Player::Load()) : Player::Init();
  if (gift.mode == eGiveGiftMode::ship) {
    Manifest sent;
    sent.LoadFromString(gift.shipSave);
    const auto ship = std::ranges::find(Player::manifest, sent.uid, [](const ManifestPtr& item) { return item->uid; });
    if (ship != Player::manifest.end()) Player::RemoveShip(*ship);
  } else {
    Player::AddGold(-std::min(gift.goldValue, Player::GetGold()));
  }
  if (inMenu) return Player::SaveMultiplayerChanges();
  if (Player::IsInBaseOrTown()) Player::SaveImmediatelyAfterImportantChange();
}

/// The note is the gift's entry on the shelf of those that go back, or empty for one that is the player's own.
void OnGiven(const Errand& errand, const std::string& reply) {
  if (!IsOK(reply)) return;
  if (!errand.note.empty()) return GiftShelf::Refused(errand.account).Remove(GiftItem::Parse(errand.note));
  for (const auto& [name, value] : errand.fields) {
    if (name == "Item") TakeFromPlayer(GiftItem::Parse("ITEM=" + value));
  }
}

/// The note lists the gifts. The server has them no more, so they are the player's now.
void OnTaken(const Errand& errand, const std::string& reply) {
  if (!IsOK(reply)) return;
  for (const std::string& entry : CloudSave_Utils::GetValuesInsideTags(errand.note, "ITEM")) {
    if (const GiftItem gift = GiftItem::Parse(entry); gift.mode != eGiveGiftMode::none)
      GiftShelf::Unanswered(errand.account).Add(gift);
  }
}

const bool kEffectsSet = Outbox::SetEffect("AddPlayerGift", OnGiven) && Outbox::SetEffect("DonePlayerGift", OnTaken);

}  // namespace
