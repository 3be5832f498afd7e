/*
 * Plays the giving and receiving of gifts between Anne, who is logged in, and Mary, a second
 * account on a real server. A gift posted by Mary is copied from the login answer into the
 * session, and the arrival at sea scene raises the question in the message box. Until it is
 * answered the gift lies on the Unanswered shelf, and a refused one lies on the Refused shelf
 * until the server has dealt with it. Prefs::Reload stands for a restart, so what survives it was
 * really stored.
 */
#include "LobbyTest.h"
#include "cloud/save/CloudSave_Controller.h"
#include "engine/core/Encoding.h"
#include "engine/services/Prefs.h"
#include "frame/server/CloudSave_Utils.h"
#include "lobby/gifts/GiftShelf.h"
#include "state/fleet/Manifest.h"

namespace {

class GiftsTest : public LobbyTest {
protected:
  // Puts player and fleet in one port, with the right to give and a known purse, so that each test
  // can count from kPurse.
  GiftsTest() {
    Player::task = eTask::towns;
    Player::area = kPort;
    for (const ManifestPtr& ship : Player::manifest) ship->area = kPort;
    Player::special.SetPremiumGiftGiver();
    Player::SetGold(kPurse);
  }

  static constexpr int kPort = 101;
  /// More than a float can count in ones.
  static constexpr int kPurse = 100'000'003;

  /// The gifts that the server would list at the account's next login.
  static std::string WaitingFor(const TestAccount& account) {
    // A new login is posted to ask the server itself, not the game's copy. The string stays empty
    // when no gift is listed.
    std::string gifts;
    CloudSave_Utils::GetValueInsideTag(account.Post("Login"), "ADD_PLAYER_GIFTS", gifts);
    return gifts;
  }

  void ReceiveFromMary(const std::string& item, const std::string& message = "Ahoy") {
    mary.Post("AddPlayerGift",
              {{"ReceiverAccount", anne.email}, {"Item", item}, {"Message", Encoding::ToBase64(message)}});
    // Anne logged in before the gift was sent, so the session is given the list that a fresh login
    // would bring.
    CloudSave_UserSession::add_player_gifts = WaitingFor(anne);
  }

  void ArriveInPort() {
    Scene::Load("sea");
    RunSeconds(2);
  }

  bool AwaitMessage(const std::string& text) {
    const auto isShown = [&] {
      const auto labels = Part("MessageBox").GetAllInChildren<Text>();
      // Hidden labels do not count, since they may still hold the text of an earlier message.
      return std::ranges::any_of(
          labels, [&](Text* label) { return label->object->IsActive() && Str::Contains(label->text, text); });
    };
    return RunUntil(isShown, 5) || Await(isShown, 5);
  }

  TestAccount mary{"mary@example.org"};
  // Must stay below mary: members are initialised in the order of declaration, and this one
  // registers her.
  const int maryId = mary.Register();
};

TEST_F(GiftsTest, TheAmountTypedGoesToTheAccountCode) {
  ArriveInPort();
  Click("GiftButton");
  // A negative amount becomes 0, one too large for 32 bits is cut to the purse, and a word leaves
  // the whole purse. The last entry stays in the field for the gift below; it is odd and above
  // 16777216, so a float could not hold it.
  for (const auto& [typed, shown] :
       {std::pair{"-5", 0}, {"9999999999", kPurse}, {"lots", kPurse}, {"33333333", 33333333}}) {
    Type("GiftGold/Amount", typed);
    RunFrames();
    EXPECT_EQ(Part("GiftGold/Amount").Require<MUI_InputText>().GetText(), std::to_string(shown));
  }
  Click("GiftGold/Confirm");
  Type("GiftWindow/Form/Receiver", "nobody@example.org");
  Click("Give");
  ASSERT_TRUE(AwaitText("GiftWindow/Info", Trl::Get("tGiftGiverErrorInvalidMail")));
  // A receiver who does not exist must cost the giver nothing.
  EXPECT_EQ(Player::GetGold(), kPurse);

  Type("GiftWindow/Form/Receiver", CloudSave_UserSession::GetStringUIDFromAccountID(maryId));
  // Two clicks in a row must send one gift and take the gold once.
  Click("Give", 2);
  ASSERT_TRUE(AwaitText("GiftWindow/Info", Trl::Get("tGiftGiverDone")));
  EXPECT_EQ(Player::GetGold(), kPurse - 33333333);
  EXPECT_TRUE(Str::Contains(WaitingFor(mary), "gold=33333333,"));
}

TEST_F(GiftsTest, OnlyTheOneCareerOfTheAccountGives) {
  ArriveInPort();
  Click("GiftButton");
  Click("GiftGold/Confirm");
  Type("GiftWindow/Form/Receiver", mary.email);
  Player::StoreGameSave(Player::GetSaveString());
  CloudSave_UserSession::cloudSaveReceived = true;
  // The cloud save now differs from the local one by a single character, which is enough to count
  // as a second career.
  CloudSave_UserSession::cloudSave = Str::Replace(Player::LoadGameSave(), ";#!", ";#!1");
  Click("Give");
  EXPECT_EQ(TextOf("GiftWindow/Info"), Trl::Get("tGiftGiverErrorTwoCareers"));
  // The two saves still differ, yet the answer changes: whether the right account is logged in is
  // checked first.
  Player::startGameCloudSaveUserID = maryId;
  Click("Give");
  EXPECT_EQ(TextOf("GiftWindow/Info"), Trl::Get("tGiftGiverErrorNotLoggedIn"));
  EXPECT_EQ(Player::GetGold(), kPurse);

  Player::startGameCloudSaveUserID = 0;
  CloudSave_UserSession::cloudSave.clear();
  server.Freeze();
  Click("Give");
  // The notice for the running request must not be wiped when the time of the earlier error runs
  // out.
  RunSeconds(12);  // The error would end now.
  EXPECT_EQ(TextOf("GiftWindow/Info"), Trl::Get("tNetClanProcessingWWWRequest"));
  server.Thaw();
  EXPECT_TRUE(AwaitText("GiftWindow/Info", Trl::Get("tGiftGiverDone")));
}

TEST_F(GiftsTest, AnUnansweredGiftIsOfferedAgainAndTakenOnce) {
  ReceiveFromMary("gold=500");
  ArriveInPort();
  ASSERT_TRUE(AwaitMessage("Gold: 500"));
  // Once shown, the gift has left the server, so from here on the device alone keeps it.
  EXPECT_EQ(WaitingFor(anne), "");

  for (const int gold : {10, 20, 30, 40}) {
    // After each restart the open gifts are still there and the new one joins them in the same
    // question: 500, 10, 20, 30 and 40.
    Prefs::Reload();
    ReceiveFromMary(fmt::format("gold={}", gold));
    ArriveInPort();
    ASSERT_TRUE(AwaitMessage(fmt::format("Gold: {}\nAhoy", gold)));
  }
  ReceiveFromMary("gold=7");
  ArriveInPort();
  ASSERT_TRUE(AwaitMessage("Gold: 40\nAhoy"));
  EXPECT_TRUE(Str::Contains(WaitingFor(anne), "gold=7,")) << "one question at a time";
  Click("ButtonYes");
  ASSERT_TRUE(AwaitMessage("Gold: 7\nAhoy"));
  // One Yes takes all five gifts, 600 gold together; the 7 still waiting on the server gets a
  // question of its own.
  EXPECT_EQ(Player::GetGold(), kPurse + 600);
  Click("ButtonYes");
  RunFrames(2);
  Prefs::Reload();
  EXPECT_TRUE(GiftShelf::Unanswered().Items().empty());
  // After the reload the shelf is empty and the saved purse holds 607 more. If only one of the two
  // had been stored, a restart would lose the gift or pay it twice.
  EXPECT_EQ(Str::Split(Prefs::GetString("SaveGame"), ';').at(1), std::to_string(kPurse + 607));
}

TEST_F(GiftsTest, OneThatADeletedAccountLeavesIsOfferedToTheNext) {
  ReceiveFromMary("gold=500");
  ArriveInPort();
  ASSERT_TRUE(AwaitMessage("Gold: 500"));
  CloudSave_Controller::Instance()->On_DeleteAccountScreen_Deleted();
  const TestAccount jack{"jack@example.org"};
  CloudSave_UserSession::logged_account_id = jack.Register();
  CloudSave_UserSession::logged_email = jack.email;
  CloudSave_UserSession::logged_password = jack.password;
  ArriveInPort();
  EXPECT_TRUE(AwaitMessage("Gold: 500"));
  // The shelf belongs to the device, not the account. A count of 1 shows that the gift was passed
  // on and not doubled.
  EXPECT_EQ(GiftShelf::Unanswered().Items().size(), 1u);
}

TEST_F(GiftsTest, AMessageThatIsATextKeyShowsAsWritten) {
  // The test needs a real key; with an unknown one, untranslated text would prove nothing.
  ASSERT_TRUE(Trl::Has("tQuestYes"));
  ReceiveFromMary("gold=500", "tQuestYes");
  ArriveInPort();
  EXPECT_TRUE(AwaitMessage("tQuestYes"));
}

TEST_F(GiftsTest, ARefusedGiftIsKeptUntilTheServerHasIt) {
  ReceiveFromMary("gold=500");
  ArriveInPort();
  ASSERT_TRUE(AwaitMessage("Gold: 500"));
  server.Kill();
  Click("ButtonNo");
  // These frames let the refusal start its request; without them the count of running requests
  // could be 0 before it began.
  RunFrames(5);
  ASSERT_TRUE(Await([] { return HttpRequest::RunningCount() == 0; }));
  RunFrames(5);
  EXPECT_EQ(GiftShelf::Refused().Items().size(), 1u);

  server.Start();
  ArriveInPort();
  ASSERT_TRUE(Await([] { return GiftShelf::Refused().Items().empty(); }));
  // Mary gets her gold back as a gift whose message is a text key, while Anne's purse stays as it
  // was.
  EXPECT_TRUE(Str::Contains(WaitingFor(mary), "gold=500,MESSAGE=" + Encoding::ToBase64("tGiftGiverRefuseMessage")));
  EXPECT_EQ(Player::GetGold(), kPurse);

  ReceiveFromMary("gold=7");
  ArriveInPort();
  ASSERT_TRUE(AwaitMessage("Gold: 7"));
  // With Mary's account gone the refusal can never be delivered, so it must leave the shelf and
  // not be sent for ever.
  mary.Post("DeleteAccount");
  Click("ButtonNo");
  EXPECT_TRUE(Await([] { return GiftShelf::Refused().Items().empty(); })) << "there is nobody to take it back";
}

TEST_F(GiftsTest, AStrangersShipIsAsAnyOther) {
  const ManifestPtr flagship = Player::manifest[0];
  const ManifestPtr ship = Manifest::NewShip(101);
  // The gift takes the flagship's uid, a rude name with line breaks and far more spices than a
  // hold can take, each of which must be put right on receipt.
  ship->uid = flagship->uid;
  ship->myName = "Fuck\n\n\n";
  ship->hold->SetHold(eCargo::spices, 200'000'000);
  ReceiveFromMary("ship=" + Encoding::ToBase64(ship->GetSaveString()), "Fuck" + std::string(300, '\n') + "Anne");
  ArriveInPort();
  ASSERT_TRUE(AwaitMessage("**** (Sloop)\n****\n"));
  Click("ButtonYes");
  RunFrames(2);
  ASSERT_EQ(Player::manifest.size(), 2u);
  const Manifest& received = *Player::manifest[1];
  EXPECT_EQ(received.myName, "****");
  EXPECT_GE(received.hold->GetFreeSpace(), 0);
  EXPECT_GT(received.hold->GetHold(eCargo::spices), 0);
  // The uid still leads to the flagship, so the newcomer was given another.
  EXPECT_EQ(Player::FindManifestByUID(ship->uid), flagship);

  const std::string own =
      fmt::format("GIVER_ID={},ITEM=ship={},MESSAGE={}", CloudSave_UserSession::logged_account_id,
                  Encoding::ToBase64(ship->GetSaveString()), Encoding::ToBase64(GiftsFromPlayer::kRefuseMessage));
  // This gift names Anne as its own giver and carries the refusal message, as one that came back
  // does. Her ship then keeps the name she gave it, unmasked.
  GiftShelf::Unanswered().Add(GiftItem::Parse(own));
  ArriveInPort();
  ASSERT_TRUE(AwaitMessage("**** (Sloop)"));
  Click("ButtonClose");
  RunFrames(2);
  ASSERT_EQ(Player::manifest.size(), 3u);
  EXPECT_EQ(Player::manifest[2]->myName, ship->myName) << "his own ship, which the server would not take";

  // A purchase record of 5000 characters is too long, and the whole gift is turned down when it is
  // parsed.
  ship->inAppPurchaseInfo.assign(5000, 'x');
  EXPECT_EQ(GiftItem::Parse("ITEM=ship=" + Encoding::ToBase64(ship->GetSaveString())).mode, eGiveGiftMode::none);
}

TEST_F(GiftsTest, ABoughtShipJoinsTheFleetWithHerGiverOnRecord) {
  const ManifestPtr ship = Manifest::NewShip(304);
  ship->myName = "Revenge";
  ship->area = 105;
  ship->inAppPurchaseInfo = Encoding::ToBase64("receipt");
  ReceiveFromMary("ship=" + Encoding::ToBase64(ship->GetSaveString()));
  ArriveInPort();
  ASSERT_TRUE(AwaitMessage("Revenge"));
  Click("ButtonYes");
  RunFrames(2);
  const ManifestPtr received = Player::FindManifestByUID(ship->uid);
  ASSERT_TRUE(received);
  // The ship was saved in area 105 but must appear where the player is, or he would not find her
  // in this port.
  EXPECT_EQ(received->area, Player::area);
  // The receipt is kept and the giver's id added behind it, so the record still shows the
  // purchase.
  EXPECT_EQ(Encoding::FromBase64(received->inAppPurchaseInfo), fmt::format("receipt|GIVER:{}", maryId));
}

TEST_F(GiftsTest, ASeasonedPlayerHearsOfMultiplayerOnce) {
  Player::task = eTask::map3;
  ArriveInPort();
  EXPECT_TRUE(AwaitMessage("Your name is getting known"));
  ArriveInPort();
  RunSeconds(5);
  EXPECT_FALSE(Part("MessageBox").IsActive());
}

}  // namespace
