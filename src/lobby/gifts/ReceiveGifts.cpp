/*
 * Runs the gift round on arrival in port: sends refused gifts back, claims the ones the login
 * listed, then offers what lies on the unanswered shelf, giver by giver. The shelves carry the
 * state from step to step, so a round that breaks off is picked up from them at a later arrival.
 * Requests and message boxes report through a shared Answer with three states: empty while open,
 * then true or false. The tasks wait on it frame by frame, and check that the player is still in
 * port before handing anything over.
 */
#include "lobby/gifts/ReceiveGifts.h"

#include <utility>

#include "cloud/account/CareerOwner.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/save/CloudSave_Controller.h"
#include "cloud/save/CloudSave_GameInterface.h"
#include "engine/core/Encoding.h"
#include "engine/services/Prefs.h"
#include "frame/server/CloudSave_Utils.h"
#include "lobby/gifts/GiftShelf.h"
#include "net/web/MultiplayerWWW.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"
#include "state/fleet/StrangersPapers.h"
#include "ui/hints/IngameUI.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_Fade.h"

namespace {

constexpr float kDelaySeconds = 2.5f;
/// Lets a new ship take up her berth before the next looks for one.
constexpr float kLaunchSeconds = 0.1f;

/// Shared with a callback, which may outlive the task that waits for it.
using Answer = std::shared_ptr<std::optional<bool>>;

/// What fails stays on its shelf, and is tried again at the next arrival.
void SendRefusedGiftsBack() {
  // Outlives the call, so a refusal soon after an arrival does not send a gift a second time while
  // its request is still running.
  static std::map<std::string, Ref<MultiplayerWWW>> underWay;
  std::erase_if(underWay, [](const auto& request) { return !request.second; });

  for (const GiftItem& gift : GiftShelf::Refused().Items()) {
    if (underWay.contains(gift.entry)) continue;
    underWay[gift.entry] =
        MultiplayerWWW::AddPlayerGift(std::to_string(gift.giver_id), gift.ItemText(),
                                      Encoding::ToBase64(GiftsFromPlayer::kRefuseMessage), {}, {}, gift.entry);
  }
}

/// Takes over the gifts that the login has listed. They are shelved even if the scene has ended by then.
Answer ClaimListedGifts() {
  const std::string list = std::exchange(CloudSave_UserSession::add_player_gifts, "");
  std::vector<std::string> ids;
  for (const std::string& entry : CloudSave_Utils::GetValuesInsideTags(list, "ITEM"))
    ids.push_back(std::to_string(GiftItem::Parse(entry).gift_id));

  const auto result = std::make_shared<std::optional<bool>>();
  // The ids go out as "7;9". The list itself goes along, since the session's copy has just been
  // emptied.
  MultiplayerWWW::DonePlayerGift(
      Str::Join(ids, ";"), [result](bool handedOver) { *result = handedOver; },
      [result](MultiplayerWWWErrorCode) { *result = false; }, list);
  return result;
}

std::string ItemLine(const GiftItem& gift) {
  if (gift.mode == eGiveGiftMode::gold) return fmt::format("{} {}", Trl::Get("tGiftGiverReceivedGold"), gift.goldValue);
  // Not checked for null: Parse gave the gift its ship mode only because these papers could be
  // read.
  const ManifestPtr ship = ReadStrangersPapers(gift.shipSave);
  return fmt::format("{} {} ({})", Trl::Get("tGiftGiverReceivedShip"), ship->myName,
                     ShipData::GetTypeName(ship->typeID));
}

/// Stays unanswered when another message takes the box over.
Answer Offer(const GiftsFromPlayer& group) {
  std::vector<std::string> lines;
  for (const GiftItem& gift : group.items) lines.push_back(ItemLine(gift));
  const bool question = !group.IsReturned();
  // A returned gift carries a translation key instead of a giver's words, and it is announced
  // without a question.
  const std::string message = question ? group.message : Trl::Get(group.message);
  std::string text = Str::Trim(Trl::Format(Trl::Get("tGiftGiverReceivedMessage"), {Str::Join(lines, "\n"), message}));
  if (question) text += "\n\n" + Trl::Get("tGiftGiverReceivedMessageAcceptQuestion");

  const auto acceptGiftResult = std::make_shared<std::optional<bool>>();
  Mission_UI::MessageBoxNoTranslate(text, question, [acceptGiftResult](bool yes) { *acceptGiftResult = yes; });
  return acceptGiftResult;
}

void LaunchShip(const GiftItem& gift) {
  const ManifestPtr ship = ReadStrangersPapers(gift.shipSave);
  // His own, which the server would not take while he was at sea, comes back as he sent her.
  if (gift.giver_id == int(CloudSave_UserSession::logged_account_id)) ship->LoadFromString(gift.shipSave);
  ship->area = Player::area;
  // The giver is added inside the Base64: "abc" becomes "abc|GIVER:12" before it is encoded again.
  if (std::string& purchase = ship->inAppPurchaseInfo; !purchase.empty()) {
    purchase = Encoding::ToBase64(fmt::format("{}|GIVER:{}", CloudSave_Utils::DecodeBase64(purchase), gift.giver_id));
  }
  Player::CreateGiftShip(ship);
}

Task Accept(GiftItem gift) {
  const bool isShip = gift.mode == eGiveGiftMode::ship;
  {
    // Spans the reward, the log line, the shelf and the save. It must end before the wait below,
    // or it would stay alive across frames.
    const Prefs::OneWrite together;
    isShip ? LaunchShip(gift) : Player::AddGold(gift.goldValue);
    Player::LogDelivery(fmt::format("GIFT {} {}", gift.gift_id, gift.giver_id));
    GiftShelf::Unanswered().Remove(gift);
    Player::SaveAfterReward();
  }
  if (isShip) co_await Seconds(kLaunchSeconds);
}

void Refuse(const GiftsFromPlayer& group) {
  for (const GiftItem& gift : group.items) {
    GiftShelf::Unanswered().Remove(gift);
    GiftShelf::Refused().Add(gift);
  }
  // The move between shelves is saved before anything is sent, so a refusal outlasts a failed
  // request.
  Prefs::Save();
  SendRefusedGiftsBack();
}

Task OfferShelvedGifts() {
  const std::vector<GiftsFromPlayer> giftsFromPlayers = GiftsFromPlayer::Group(GiftShelf::Unanswered().Items());
  bool anyAccepted = false;
  for (const GiftsFromPlayer& group : giftsFromPlayers) {
    if (!Player::IsInBaseOrTown()) co_return;
    const Answer accepted = Offer(group);
    while (!*accepted && !IngameUI::IsVisible()) co_await NextFrame();
    // An empty answer equals neither true nor false, so a box that was displaced leaves its group
    // on the shelf.
    if (*accepted == false) Refuse(group);
    if (*accepted != true) continue;
    for (const GiftItem& gift : group.items) {
      // Asked before each gift, because the player may leave during the wait after a ship; what is
      // left stays shelved.
      if (!Player::IsInBaseOrTown()) co_return;
      co_await Accept(gift);
    }
    anyAccepted = true;
  }
  if (anyAccepted && Player::IsInBaseOrTown()) Player::SaveImmediatelyAfterImportantChange();
}

}  // namespace

Task CheckAddPlayerGiftsFromCloud() {
  if (!CloudSave_GameInterface::instance || !CareerOwner::IsLoggedIn() || !Player::IsInBaseOrTown()) co_return;
  // Comes before the early return, so refused gifts are retried even when nothing new has come.
  SendRefusedGiftsBack();
  const auto countUnanswered = [] { return GiftShelf::Unanswered().Items().size(); };
  if (countUnanswered() == 0 && CloudSave_UserSession::add_player_gifts.empty()) co_return;

  while (MUI_Fade::IsFading()) co_await NextFrame();
  co_await Seconds(kDelaySeconds);
  while (!IngameUI::IsVisible() || CloudSave_Controller::AwaitsNews()) co_await Seconds(1);
  if (MUI_Fade::IsFading() || CareerOwner::HasRival()) co_return;

  SoundManager::Play(eSoundFX::check_out);
  // Whoever leaves his questions open gets no more of them with each login.
  if (countUnanswered() >= GiftsFromPlayer::kMostItems) co_await OfferShelvedGifts();
  // With six gifts shelved, answering for five leaves one and the claim goes ahead; leaving five
  // open ends the round here.
  if (countUnanswered() >= GiftsFromPlayer::kMostItems || !Player::IsInBaseOrTown()) co_return;
  if (!CloudSave_UserSession::add_player_gifts.empty()) {
    Mission_UI::MessageBox("tGiftGiverReceivedProcessingMessage");
    const Answer handedOver = ClaimListedGifts();
    while (!*handedOver) co_await NextFrame();
    if (!Player::IsInBaseOrTown()) co_return;
    if (*handedOver == false) {
      Mission_UI::MessageBox("tGiftGiverReceivedError");
      co_return;
    }
  }
  // Reads the shelf anew, so it takes in the gifts just claimed as well as any left open above.
  co_await OfferShelvedGifts();
}
