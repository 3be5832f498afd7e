/*
 * Plays the account scenes against a running server and checks both ends: what the server holds
 * for the account, and what the game has stored or shows. A test usually makes saves with
 * SaveOnDay, puts one on the server as another device would, remembers the login and opens
 * CloudSave, which then logs in by itself. With a remembered login the first opening passes on to
 * the main menu, while later ones stay in the account scene, so tests that press AccountMenu open
 * it again first. The order of SaveOnDay calls matters, as the last one is the local save.
 */
#include "cloud/account/CareerOwner.h"
#include "cloud/account/CloudSave_StoreLogin.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/account/GrantedItems.h"
#include "cloud/save/CloudSave_Controller.h"
#include "cloud/screens/CloudSave_InfoMessage.h"
#include "cloud/screens/CloudSave_Screen_Login.h"
#include "cloud/screens/CloudSave_Screen_Menu.h"
#include "engine/core/Encoding.h"
#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "engine/services/Settings.h"
#include "state/Player.h"
#include "state/fleet/ShipData.h"
#include "store/shop/GameIAPShop_Callbacks.h"
#include "support/ServerTest.h"
#include "ui/text/Trl.h"

namespace {

using Session = CloudSave_UserSession;

/// The real account scene and server, with a main menu that is only its status line.
class CloudSaveTest : public ServerTest {
protected:
  CloudSaveTest() {
    AddContent("templates/menu/Backdrop.xml", R"(<Template afar="false"><Object/></Template>)");
    AddContent("scenes/mainmenu.xml", R"(<Scene><Object name="MUI_Camera">
      <Object name="MainScreen"><Object name="Anchor Center"><Object name="Cloud_Status_Text"><Text/></Object></Object></Object>
      <Object name="CloudConflictMessage" active="false"/></Object></Scene>)");
    anne.Register();
  }

  // Not for a frozen server: Settle waits until no request is running, so those tests load the
  // scene and count the time themselves.
  void Open(const char* scene) {
    Scene::Load(scene);
    Settle();
  }
  /// A screen may ask for more once it has its first answer.
  void Settle() {
    // The frames let a new scene send its first request; without them the count could still be
    // zero and the wait over at once.
    RunFrames(3);
    do {
      ASSERT_TRUE(Await([] { return HttpRequest::RunningCount() == 0; }));
      RunFrames(3);
    } while (HttpRequest::RunningCount() > 0);
  }
  void Press(const char* screen, const char* message) {
    ASSERT_TRUE(Scene::Find(screen)) << screen << " is not shown";
    Scene::Find(screen)->SendRequired(message);
    Settle();
  }
  void RememberAnne() const {
    CloudSave_StoreLogin::SetString("CloudSave_email", anne.email);
    CloudSave_StoreLogin::SetString("CloudSave_password", anne.password);
  }
  void SubmitRegistration(const std::string& email) {
    Scene::FindComponent<CloudSave_Screen_Login>()->OnBackFromTermsOfUse({email, "abcd", true});
    Press("Login", "OnClickLogin");
  }

  /// Stores the running career as of that day.
  static std::string SaveOnDay(int day) {
    // A running career is kept, so all days belong to the same one; a test that needs a rival
    // career edits the text. The save is read back so that later comparisons use what was really
    // stored.
    if (!Player::initialized) Player::Init();
    Player::day = day;
    Player::StoreGameSave(Player::GetSaveString());
    return Player::LoadGameSave();
  }
  bool CloudHolds(const std::string& save) const {
    // Asks the server directly, past the game. Both tags are in the comparison, so a save that
    // merely begins or ends the same does not pass.
    return anne.Post("LoadGameSave", {{"SaveName", "gameplay"}}).ends_with("<SAVE_DATA>" + save + "</SAVE_DATA>");
  }
  static bool StatusSays(const char* key) {
    return Str::Contains(Scene::Find("Cloud_Status_Text")->Get<Text>()->text, Trl::Get(key));
  }

  TestAccount anne{"anne@example.org"};
};

TEST_F(CloudSaveTest, TheCloudIsOfferedFromTheSecondDayAndDecliningIsCounted) {
  Prefs::SetString("CloudSave_FirstTime", DateTime::Now().AddDays(-1).ToString());
  Open("CloudSave");
  Press("CloudInfo", "OnClickNo");
  EXPECT_EQ(Prefs::GetInt("CloudInfoScreenCount"), 1);
  EXPECT_TRUE(StatusSays("tCloudNotLoggedInInfo"));
  Open("CloudSave");
  EXPECT_TRUE(Scene::Find("Login"));
  // The controller outlives its scene, and the second opening must not leave another beside it.
  EXPECT_EQ(Scene::FindComponents<CloudSave_Controller>().size(), 1);
}

TEST_F(CloudSaveTest, ARememberedLoginImportsABetterSaveBehindTheMenu) {
  const std::string later = SaveOnDay(30);
  anne.StoreSave(later);
  SaveOnDay(3);
  RememberAnne();
  Open("CloudSave");
  EXPECT_TRUE(StatusSays("tCloudLoggedAsInfo"));
  EXPECT_EQ(Player::LoadGameSave(), later);
  EXPECT_FALSE(Prefs::HasKey("CloudSave_password"));
}

TEST_F(CloudSaveTest, TwoCareersAreLeftForThePlayerToChoose) {
  // The changed text after the marker makes this count as another career, although the day is the
  // same.
  const std::string other = Str::Replace(SaveOnDay(30), ";#!", ";#!1");
  anne.StoreSave(other);
  RememberAnne();
  Open("CloudSave");
  EXPECT_TRUE(Scene::Find("CloudConflictMessage"));
  Open("CloudSave");
  EXPECT_TRUE(CloudHolds(other));
  // Playing on and opening the account scene again is no choice yet, so the save stays without an
  // account until the export.
  SaveOnDay(31);
  Open("CloudSave");
  EXPECT_EQ(Player::GetSaveCloudUserId(), 0) << "as he may only have looked";
  const std::string chosen = Player::LoadGameSave();
  Press("AccountMenu", "OnClickExport");
  EXPECT_TRUE(CloudHolds(chosen));
  EXPECT_EQ(Player::GetSaveCloudUserId(), Session::logged_account_id);
}

TEST_F(CloudSaveTest, UploadsKeepTheirDistanceAndOutlastALostServer) {
  SaveOnDay(1);
  RememberAnne();
  Open("CloudSave");
  // The first save went up with the login. The second follows too soon after it, so the menu must
  // leave the first one in place.
  const std::string first = Player::LoadGameSave(), second = SaveOnDay(2);
  Open("mainmenu");
  EXPECT_TRUE(CloudHolds(first));

  // Long enough for the next upload to be due. The 16 seconds below outlast the wait for a frozen
  // server's answer.
  RunSeconds(61);
  server.Freeze();
  Scene::Load("mainmenu");
  RunSeconds(16);
  EXPECT_TRUE(StatusSays("tCloudErrorStoreTimeout"));
  server.Kill();
  Open("mainmenu");
  EXPECT_TRUE(StatusSays("tCloudServerCantBeReached"));
  server.Start();
  Open("mainmenu");
  EXPECT_TRUE(CloudHolds(second));
}

TEST_F(CloudSaveTest, AnUploadThatEndsAfterTheLogoutLeavesNoTrace) {
  SaveOnDay(1);
  RememberAnne();
  Open("CloudSave");
  SaveOnDay(2);
  CloudSave_Controller::ResetLastSendTime();
  server.Freeze();
  // The frozen server keeps this upload on its way until after the logout. It may still reach the
  // cloud, but its answer must not mark the ended session as having received a save.
  CloudSave_Controller::Instance()->TrySendChangedLocalSave();
  Scene::Load("CloudSave");
  RunFrames(3);
  Scene::Find("AccountMenu")->SendRequired("OnClickLogout");
  server.Thaw();
  Settle();
  EXPECT_TRUE(CloudHolds(Player::LoadGameSave()));
  EXPECT_FALSE(Session::cloudSaveReceived);
}

TEST_F(CloudSaveTest, ASessionOpenedLongAgoOverwritesNothingNewer) {
  SaveOnDay(1);
  RememberAnne();
  Open("CloudSave");
  const std::string elsewhere = SaveOnDay(20);
  anne.StoreSave(elsewhere);
  const auto sail = [&](int day) {
    const std::string save = SaveOnDay(day);
    CloudSave_Controller::ResetLastSendTime();
    Open("mainmenu");
    Settle();
    return save;
  };
  // Day 5 is behind the day 20 from elsewhere and is refused; day 30 is ahead of it and goes up.
  sail(5);
  EXPECT_TRUE(CloudHolds(elsewhere));
  EXPECT_TRUE(StatusSays("tCloudErrorSaveChanged"));
  const std::string later = sail(30);
  EXPECT_TRUE(CloudHolds(later));
}

TEST_F(CloudSaveTest, ADeletionThatHasToWaitReplacesNothingNewer) {
  SaveOnDay(1);
  RememberAnne();
  Open("CloudSave");
  // Both are made in advance, because SaveOnDay also replaces the local save, which has to be day
  // 5 here.
  const std::string elsewhere = SaveOnDay(20), later = SaveOnDay(21);
  SaveOnDay(5);
  anne.StoreSave(elsewhere);
  server.Freeze();
  CloudSave_Controller::ResetLastSendTime();
  CloudSave_Controller::Instance()->TrySendChangedLocalSave();
  // The upload is held by the frozen server, so the deletion has to wait behind it. The upload
  // then meets day 20 in the cloud, and the deletion must not remove it.
  Player::ClearSavegame(true);
  server.Thaw();
  Settle();
  Open("mainmenu");
  EXPECT_TRUE(CloudHolds(elsewhere)) << "as the upload before it found";

  Player::LoadFromString(elsewhere);
  SaveOnDay(20);
  anne.StoreSave(later);
  server.Kill();
  // This time the server is down, so the deletion waits until it is back, when the cloud has day
  // 21 against the day 20 that was deleted here.
  Player::ClearSavegame(true);
  Open("CloudSave");
  server.Start();
  Press("AccountMenu", "OnClickExport");
  Press("AccountMenu", "OnClickExport");
  Open("mainmenu");
  EXPECT_TRUE(CloudHolds(later)) << "as he has seen in the account menu";
}

TEST_F(CloudSaveTest, AnExportOverAnUnseenSaveIsAskedForAgain) {
  SaveOnDay(1);
  RememberAnne();
  Open("CloudSave");
  SaveOnDay(5);
  Open("CloudSave");
  const std::string elsewhere = SaveOnDay(4);
  anne.StoreSave(elsewhere);
  // The first press meets a save that the menu has not shown and only reports it. The second
  // press, after that message, is taken as consent.
  Press("AccountMenu", "OnClickExport");
  EXPECT_TRUE(CloudHolds(elsewhere));
  const auto* menu = Scene::FindComponent<CloudSave_Screen_Menu>();
  EXPECT_EQ(menu->infoMessage->GetText(), Trl::Get("tCloudErrorSaveChanged"));
  Press("AccountMenu", "OnClickExport");
  EXPECT_FALSE(CloudHolds(elsewhere));
}

TEST_F(CloudSaveTest, EitherPasswordServesAfterALostAnswer) {
  RememberAnne();
  CloudSave_StoreLogin::SetString("CloudSave_newPassword", "efgh");
  // The server already has the new password while the game still holds the old one beside it, as
  // if the answer had been lost. The login must find the one that works and keep it.
  anne.Post("ChangePassword", {{"NewPassword", Encoding::Md5("efgh")}});
  Open("CloudSave");
  Settle();
  EXPECT_TRUE(StatusSays("tCloudLoggedAsInfo"));
  EXPECT_EQ(CloudSave_StoreLogin::GetString("CloudSave_password"), "efgh");
}

TEST_F(CloudSaveTest, UploadsGoOneAtATime) {
  SaveOnDay(1);
  RememberAnne();
  Open("CloudSave");
  server.Freeze();
  // Each try would be free to send, as the waiting time is reset; only the running request holds
  // the later ones back. Day 4 must still arrive in the end.
  for (const int day : {2, 3, 4}) {
    SaveOnDay(day);
    CloudSave_Controller::ResetLastSendTime();
    CloudSave_Controller::Instance()->TrySendChangedLocalSave();
  }
  EXPECT_EQ(HttpRequest::RunningCount(), 1);
  server.Thaw();
  Settle();
  Settle();
  EXPECT_TRUE(CloudHolds(Player::LoadGameSave()));
}

TEST_F(CloudSaveTest, ACareerWithAPurchaseIsNotReplacedUnasked) {
  anne.StoreSave(SaveOnDay(30));
  Player::AddInAppPurchaseLog("gold");
  SaveOnDay(3);
  RememberAnne();
  Open("CloudSave");
  EXPECT_TRUE(Scene::Find("CloudConflictMessage"));
  EXPECT_TRUE(Str::Contains(Player::LoadGameSave(), ";gold;"));
}

TEST_F(CloudSaveTest, NorOneWithADelivery) {
  const std::string before = SaveOnDay(3);
  Player::LogDelivery("gold=500");
  EXPECT_FALSE(Player::HaveAnyInAppPurchases());
  const std::string richer = SaveOnDay(3);
  anne.StoreSave(richer);
  // The local career goes back to before the delivery and then on to day 30: further than the
  // cloud's, but without what was delivered.
  Player::LoadFromString(before);
  SaveOnDay(30);
  RememberAnne();
  Open("CloudSave");
  EXPECT_TRUE(Scene::Find("CloudConflictMessage"));
  EXPECT_TRUE(CloudHolds(richer));

  Player::LoadFromString(before);
  Player::RaiseChangesCounter();
  SaveOnDay(3);
  EXPECT_TRUE(CareerOwner::HasRival()) << "of one that has got just as far";
}

TEST_F(CloudSaveTest, UntilHeHasChosenNothingIsHandedOutAndANewStartLeavesTheCloudAlone) {
  const std::string other = Str::Replace(SaveOnDay(30), ";#!", ";#!1");
  anne.StoreSave(other);
  RememberAnne();
  Open("CloudSave");
  EXPECT_TRUE(CareerOwner::HasRival());
  Player::ClearSavegame(true);
  Open("mainmenu");
  Settle();
  EXPECT_TRUE(CloudHolds(other));

  SaveOnDay(1);
  EXPECT_TRUE(CareerOwner::HasRival());
  Open("CloudSave");
  Press("AccountMenu", "OnClickExport");
  EXPECT_FALSE(CareerOwner::HasRival());
  // After the export the account belongs to this career, so deleting it must not bring the rival
  // back.
  Player::ClearSavegame(true);
  Settle();
  EXPECT_FALSE(CloudHolds(other));
  EXPECT_FALSE(CareerOwner::HasRival());
}

TEST_F(CloudSaveTest, TheChoiceAlsoWaitsWhileHePlaysWithoutLoggingIn) {
  SaveOnDay(30);
  RememberAnne();
  Open("CloudSave");
  Open("mainmenu");
  anne.StoreSave(Str::Replace(Player::LoadGameSave(), ";#!", ";#!1"));
  Session::clearUser();
  RememberAnne();
  Open("CloudSave");
  Open("mainmenu");
  Session::clearUser();
  EXPECT_TRUE(CareerOwner::HasRival());
  const DateTime now = DateTime::UtcNow();
  // The clock jumps back 1000 days, and the wait must count from there instead of lasting that
  // much longer. At -990 ten days have passed and he still waits; at -984 it is sixteen, past the
  // two weeks.
  for (const auto& [day, waits] : {std::pair(-1000, true), {-990, true}, {-984, false}}) {
    DateTime::SetClock(now.AddDays(day));
    EXPECT_EQ(CareerOwner::HasRival(), waits) << "on day " << day << ", as the server may be gone for good";
    Open("mainmenu");
  }

  const std::string salt = Settings::Get("save_salt");
  // With another salt the cloud save can no longer be read. The server's answer starts the wait
  // anew at day -984, so -974 is still within two weeks and -968 is not.
  Settings::Set("save_salt", "another");
  RememberAnne();
  Open("CloudSave");
  EXPECT_TRUE(CareerOwner::HasRival()) << "as the server answers, though its save cannot be read";
  EXPECT_FALSE(CareerOwner::SharesCloud());
  Open("mainmenu");
  Session::clearUser();
  EXPECT_TRUE(CareerOwner::HasRival()) << "for two weeks more";
  for (const auto& [day, waits] : {std::pair(-974, true), {-968, false}}) {
    DateTime::SetClock(now.AddDays(day));
    RememberAnne();
    Open("CloudSave");
    Open("mainmenu");
    EXPECT_EQ(CareerOwner::HasRival(), waits) << "on day " << day << ", as he may never be able to choose";
  }
  Settings::Set("save_salt", salt);

  RememberAnne();
  Open("CloudSave");
  Open("CloudSave");
  Press("AccountMenu", "OnClickExport");
  Open("mainmenu");
  Session::clearUser();
  EXPECT_FALSE(CareerOwner::HasRival());
}

TEST_F(CloudSaveTest, AHungServerDoesNotHoldTheMenu) {
  RememberAnne();
  server.Freeze();
  Scene::Load("CloudSave");
  // The login gives up between 9 and 11 seconds.
  RunSeconds(9);
  EXPECT_TRUE(CloudSave_Controller::Instance()->IsLoggingIn());
  RunSeconds(2);
  EXPECT_FALSE(CloudSave_Controller::Instance()->IsLoggingIn());
  EXPECT_TRUE(StatusSays("tCloudErrorConnectionTimeout"));
}

TEST_F(CloudSaveTest, AnUnreadableCloudSaveIsNeverOverwritten) {
  anne.StoreSave(SaveOnDay(30));
  SaveOnDay(3);
  RememberAnne();
  // Changed after the cloud's save was written, so the game can no longer read it.
  Settings::Set("save_salt", "another");
  Open("CloudSave");
  EXPECT_TRUE(StatusSays("tCloudErrorSaveDamaged"));
  Open("mainmenu");
  EXPECT_TRUE(StatusSays("tCloudErrorSaveDamaged")) << "as long as nothing is uploaded";
  CloudSave_Controller::Instance()->TrySendChangedLocalSave();
  EXPECT_EQ(HttpRequest::RunningCount(), 0);

  Open("CloudSave");
  const auto* menu = Scene::FindComponent<CloudSave_Screen_Menu>();
  EXPECT_TRUE(menu->infoMessage->IsWarning());
  EXPECT_EQ(menu->cloudSaveNoteText->text, "");
  // Sent without Press, which would wait until any request had ended and so hide one.
  menu->object->Send("OnClickExport");
  EXPECT_EQ(HttpRequest::RunningCount(), 0);
}

TEST_F(CloudSaveTest, ACloudSaveThatWouldNotLoadNeverReplacesTheLocalOne) {
  const std::string later = SaveOnDay(30), broken = later.substr(0, later.find(";#!") + 30);
  anne.StoreSave(broken);
  const std::string local = SaveOnDay(3);
  RememberAnne();
  Open("CloudSave");
  EXPECT_TRUE(Scene::Find("CloudConflictMessage"));
  Open("CloudSave");
  Press("AccountMenu", "OnClickImport");
  EXPECT_EQ(Scene::FindComponent<CloudSave_Screen_Menu>()->infoMessage->GetText(), Trl::Get("tCloudErrorSaveDamaged"));
  EXPECT_TRUE(Player::LoadGameSave().starts_with(local.substr(0, broken.size())));
  EXPECT_TRUE(CloudHolds(broken));
}

TEST_F(CloudSaveTest, ALinkedSaveGoesOnlyOnceRegisteringHasSucceeded) {
  Session::logged_account_id = 1;
  const std::string linked = SaveOnDay(30);
  Open("CloudSave");
  Open("CloudSave");
  SubmitRegistration(anne.email);
  Press("AccountMessage", "OnClickOK");
  Press("TermsOfUse", "OnClickYes");
  EXPECT_EQ(Scene::FindComponent<CloudSave_InfoMessage>()->GetText(), Trl::Get("tCloudErrorEmailTaken"));
  EXPECT_EQ(Player::LoadGameSave(), linked);

  // The first address was refused, so the linked save stayed. This one is free and becomes account
  // 2, and only now must the save go.
  SubmitRegistration("mary@example.org");
  Press("AccountMessage", "OnClickOK");
  Press("TermsOfUse", "OnClickYes");
  EXPECT_FALSE(Player::HaveGameSave());
  EXPECT_EQ(Session::logged_account_id, 2);
  EXPECT_TRUE(Session::newsletter_agree);
  EXPECT_NE(Session::active_challangesOfTheDay_info, "");
}

TEST_F(CloudSaveTest, LeavingTheLoginScreenCancelsItsRequest) {
  Open("CloudSave");
  RememberAnne();
  Open("CloudSave");
  Press("AccountMenu", "OnClickLogout");
  Scene::FindComponent<CloudSave_Screen_Login>()->OnBackFromTermsOfUse({anne.email, anne.password});
  Press("Login", "OnClickSwitchLogin");
  server.Freeze();
  // Sent without Press and with the server frozen, so the request is still running when the screen
  // is left. The right password would log him in if the answer were still heard.
  Scene::Find("Login")->Send("OnClickLogin");
  ASSERT_EQ(HttpRequest::RunningCount(), 1);
  server.Thaw();
  Press("Login", "OnClickShowInfo");
  EXPECT_EQ(Session::logged_account_id, 0);
}

TEST_F(CloudSaveTest, GrantedItemsAreReadEntryByEntry) {
  Player::Init();
  const int gold = Player::gold;
  // Three entries hold: the gold despite its prefix, capitals and spaces, the 20 rubies, and
  // plans=304-50. With the heading that makes the 4 lines; the word for a number, the unknown plan
  // and the missing count are skipped.
  const std::string message = GrantItems(" (PRIZE)GOLD=100 ;rubins=20;gold=lots;plans=304-50;plans=99999-50;plans=304");
  EXPECT_EQ(Player::gold, gold + 100);
  EXPECT_EQ(Player::GetRubyCount(), 20);
  EXPECT_TRUE(message.starts_with(Trl::Get("tInfoTournamentPrizeFromCloud")));
  EXPECT_EQ(Str::Words(message, "\n").size(), 4);
}

TEST_F(CloudSaveTest, TheOperatorCanGiveWhatTheGameKnows) {
  std::set<std::string> products, ships, listed;
  for (const IAPShopItem& item : GameIAPShop_Callbacks::AllProducts()) {
    if (item.purchaseItemCallback) products.insert(item.sku);
  }
  for (const ShipDataElement& type : ShipData::Rows()) {
    if (!ShipData::IsCargo(type.id)) ships.insert(std::to_string(type.id));
  }
  // The server prints its items indented by two spaces, with the name before the first tab.
  for (const std::string& line : Str::Words(server.Run({"items"}), "\n")) {
    if (line.starts_with("  ")) listed.insert(Str::Trim(Str::Split(line, '\t').front()));
  }
  products.merge(ships);
  EXPECT_EQ(listed, products);
}

}  // namespace
