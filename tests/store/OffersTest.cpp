/*
 * Checks what the offer wall lists and pays, and how the file of promoted games is parsed. The
 * wall tests set platform and installed apps first, then let OpenWall create the component and run
 * it until its offers are loaded. The parser needs no scene: ReadGames feeds it text and hands
 * back the resulting list.
 */
#include "StoreTest.h"
#include "engine/services/Prefs.h"
#include "store/offers/OfferWall.h"
#include "store/promo/GamesPromoConfig.h"

namespace {

class OffersTest : public StoreTest {
protected:
  OfferWall& OpenWall() {
    // Both flags are raised before the wall exists, so that it finds the configuration download
    // already finished and successful.
    GameConfig::isDownloadAttemptFinished = GameConfig::isDownloadConnectionSucceeded = true;
    OfferWall& wall = *Object::Create("Wall")->Add<OfferWall>();
    RunFrames(6);
    return wall;
  }

  // The callbacks stand for a German player whose own game is called Ours. The list is returned as
  // a copy, so a later read cannot change it under the test.
  static std::vector<GamesPromoConfig::GameInfo> ReadGames(const std::string& file, TwoStringArrays configured = {}) {
    GamesPromoConfig::Init([] { return "GE"; }, nullptr, [](auto key) { return key == "GameID" ? "Ours" : ""; },
                           [configured](auto) { return configured; });
    GamesPromoConfig::ReadConfig(file);
    return *GamesPromoConfig::GetGames();
  }
};

TEST_F(OffersTest, AnInstalledAppPaysOnceOnADevice) {
  Settings::Set("device_installed_apps", "org.example.lamplighter");
  OfferWall& wall = OpenWall();
  ASSERT_TRUE(wall.IsOpenButtonVisible());
  EXPECT_TRUE(wall.GetOfferItems()[0]->installed);
  EXPECT_FALSE(wall.GetOfferItems()[1]->installed);
  for (const OfferPtr& offer : wall.GetOfferItems()) wall.GiveAppReward(*offer);
  // Rewards are added up in a pref, not in the purse. What has been paid outlives the wall, so a
  // new one has nothing left to offer and hides its button.
  EXPECT_EQ(Prefs::GetInt(Player::addInitGold), 1500);
  wall.object->Destroy();
  RunFrames();
  EXPECT_FALSE(OpenWall().IsOpenButtonVisible());
}

TEST_F(OffersTest, OtherBuildsHaveOnlyTheWebOffers) {
  Platform::SetFlavour("steam-linux");
  EXPECT_TRUE(std::ranges::all_of(OfferWall::ReadOffersFromConfig(), &OfferWallItem::wwwClick));
}

TEST_F(OffersTest, ALinkThatIsNoWebAddressIsNeitherOpenedNorRewarded) {
  OfferWall& wall = OpenWall();
  // The link is swapped after loading, so it is InstallApp itself that must refuse it, and refuse
  // the reward along with it.
  wall.GetOfferItems()[1]->installLink = "file:///etc/passwd";
  wall.StartTask(wall.InstallApp(wall.GetOfferItems()[1], nullptr));
  RunSeconds(1);
  EXPECT_FALSE(WasLogged("opened file:") || wall.GetOfferItems()[1]->installed);
}

TEST_F(OffersTest, TheGamesFileIsReadForThisLanguageAndStore) {
  const auto games = ReadGames(
      "\uFEFFNewGameID = b\r\n// a comment\n"
      "ID = a\nTitle_DE = Eins\nTitle_EN = One\nInfo_EN = x\\ny\nIcon = art/a.png\n"
      "GoogleLink = https://example.org/a // kept\nAmazonAppstoreLink = https://example.org/z\n"
      "ID = ours\nOpenLink = https://example.org\n"
      "ID = elsewhere\nIOSLink = https://example.org\nnonsense\nColour = red\n"
      "ID = b\nOpenLink = null",
      {{"GamesPromo_NewGameID"}, {"A"}});
  // Only a and b remain: ours is this very game, whatever the case of its letters, and elsewhere
  // has a link for another store only.
  ASSERT_EQ(games.size(), 2u);
  EXPECT_EQ(games[0].title, "Eins");
  EXPECT_EQ(games[0].info, "x\ny");
  EXPECT_EQ(games[0].iconFile, "art");
  EXPECT_EQ(games[0].installLink, "https://example.org/a // kept");
  // The configured id A beats the file's NewGameID = b, again without regard to case. The word
  // null counts as an empty link.
  EXPECT_TRUE(games[0].isNew && !games[1].isNew && games[1].openLink.empty());
  EXPECT_TRUE(WasLogged("without = : nonsense") && WasLogged("Unknown config key Colour = red"));
}

}  // namespace
