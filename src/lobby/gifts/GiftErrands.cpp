// What the server's answers about gifts change in the game, whether or not anybody still waits for them.
#include "cloud/requests/Outbox.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/core/Encoding.h"
#include "frame/server/CloudSave_Utils.h"
#include "lobby/gifts/GiftShelf.h"
#include "sea/command/ShipControl.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"

namespace {

bool IsOK(const std::string& reply) { return Str::ContainsIgnoreCase(reply, "<OK>"); }

GiftItem GiftOf(const Errand& errand) {
  const auto item = std::ranges::find(errand.fields, "Item", &HttpFields::value_type::first);
  return GiftItem::Parse(fmt::format("GIVER_ID={},ITEM={},MESSAGE={}", CloudSave_UserSession::logged_account_id,
                                     item->second, Encoding::ToBase64(GiftsFromPlayer::kRefuseMessage)));
}

/// Its note is the gift's entry on the shelf of those that go back.
bool IsRefusedGift(const Errand& errand) { return !errand.note.empty(); }

/// As it is sent. Before its answer comes it could otherwise be sold or spent, and yet arrive.
void TakeFromPlayer(const Errand& errand) {
  if (IsRefusedGift(errand)) return;
  const GiftItem gift = GiftOf(errand);
  if (gift.mode == eGiveGiftMode::ship) {
    Manifest sent;
    sent.LoadFromString(gift.shipSave);
    Player::RemoveShip(Player::FindManifestByUID(sent.uid));
  } else {
    Player::AddGold(-gift.goldValue);
  }
  Player::SaveImmediatelyAfterImportantChange();
}

/// In port at once, for he may be waiting at the window. Elsewhere it comes back at his next arrival.
void GiveBack(const Errand& errand) {
  const GiftItem gift = GiftOf(errand);
  if (!ShipControl::Instance() || !CloudSave_GameInterface::instance->CanReceiveDeliveries())
    return GiftShelf::Unanswered(errand.account).Add(gift);
  if (gift.mode == eGiveGiftMode::ship) {
    const auto ship = std::make_shared<Manifest>();
    ship->LoadFromString(gift.shipSave);
    ship->area = Player::area;
    Player::CreateGiftShip(ship);
  } else {
    Player::AddGold(gift.goldValue);
  }
  Player::SaveImmediatelyAfterImportantChange();
}

void OnGiven(const Errand& errand, const std::string& reply) {
  if (!IsRefusedGift(errand)) {
    if (!IsOK(reply)) GiveBack(errand);
  } else {
    GiftShelf::Refused(errand.account).Remove(GiftItem::Parse(errand.note));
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

const bool kEffectsSet =
    Outbox::SetEffect("AddPlayerGift", OnGiven, TakeFromPlayer) && Outbox::SetEffect("DonePlayerGift", OnTaken);

}  // namespace
