/*
 * Checks that a career survives being turned into text and back, and that damaged, older or
 * foreign text does no harm. Some tests pass text straight through Player::LoadFromString and
 * GetSaveString; others put it in Prefs with StoreGameSave or Save and call Restart, which also
 * covers the repairs and the records kept beside the save. WithField swaps a single field of a
 * good text, so a refusal can be traced to that field. Loading replaces the objects in
 * Player::manifest, so tests look ships up again by index or uid afterwards.
 */
#include <filesystem>

#include "CareerTest.h"
#include "cloud/account/CloudSave_UserSession.h"
#include "engine/CloseRequest.h"
#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "harbour/crew/Window_Crew.h"
#include "harbour/shipyard/Ship_UI_BuyMap.h"
#include "missions/quests/SideQuestsManager.h"
#include "sea/batteryDirection.h"
#include "state/story/GameDate.h"
#include "state/story/TaskManager.h"

namespace {

const std::string kEmptyHold = "0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,";
// Fields are split by commas: field 4 is the ship type, 5 the crew, 6 to 9 sails and hull, 10 to
// 13 the guns, and 15 the number of custom colours that follow. The tests below replace fields by
// these positions.
const std::string kKetch =
    "s,1,101,Fair Prospect,304,20,25,26,30,31,4,4,0,0,7,cc2,-1,255,uid4711,4096,2000,"
    "50,0,0,0,0,1,0,0,0,2,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,cmVjZWlwdA==,ss1,3,786433,-1,-16777216,1,-1,1,2,3";
const std::string kWarehouse = "b,0,0,2,14,0,8000,30,0,0,0,0,0,0,0,0,0,8,0,0,0,0,0,0,0,0,1,0,0,0,0,0,0,0,0,";
// Fields are split by semicolons: 1 is the gold, 2 the area, 5 a counter of changes, 13 tells
// careers apart, and 23 is the number of ships and buildings that follow. Changing the order here
// shifts the indices used with WithField and in VoyageTest.
const std::string kHead = "3;1234;101;45;9;7;2;3;21;999;42;2;2;#!98765;4;5;-2147450880;50;10;77;20;30;40;2;" + kKetch +
                          ";" + kWarehouse + ";1;8,260,14,1,1,;1;120;3|0|0|1|1|-1|-2|25|0|0|0|0|0|0|0|;";
// A save may end here. Everything that kSave adds after this point is optional to the reader and
// keeps its default when absent.
const std::string kOldTail = "2;160;1003;11;12;2;951;40;0;0;";
// The values differ from their neighbours where possible, so that two swapped fields show up. The
// 4000000000 does not fit a signed 32-bit integer, and the last fields are unknown to the reader,
// which must hand them back unchanged.
const std::string kSave =
    kHead + kOldTail +
    "VER45FIX;1;9;26;5;61;62;63;64;65;66;67;68;1;-16776961;1;4000000000;1;Qm9i;-3;2026-03-19T14:05:00;"
    "6;7;8;0;2;5;3;951;4;0;0;1;77,1,2,3,9,0,101,55;5@J8#S$3-314;#@!INAPPLOG!@#;1;c2t1fEdPT0dMRXx4;"
    "#@!EXTRABASE!@#;1;140;ver_8.3;ver_8.4;ver_8.5;ver_9.7;newer;;fields;";

using SaveTest = CareerTest;

TEST_F(SaveTest, NewGameIsOneSloopAtTheFirstSalvage) {
  ASSERT_EQ(Player::manifest.size(), 1u);
  EXPECT_EQ(Player::manifest[0]->typeID, 101);
  EXPECT_EQ(Player::manifest[0]->hold->GetTotalWeight(), 0);
  EXPECT_TRUE(Player::HasMissionInArea(267));
  // The leading fields show 10 gold, area 267, day 0 and hour 13. The 1 before the ship record is
  // the number of records.
  EXPECT_TRUE(
      Player::GetSaveString(true).starts_with("3;10;267;0;13;0;-2;0;0;0;0;0;16;0;0;1;0;50;50;77;50;50;50;1;s,1,267,"));
  EXPECT_EQ(std::tuple(GameDate::day, GameDate::month, GameDate::year), std::tuple(19, 3, 1768));
  EXPECT_FALSE(Player::HaveGameSave());
}

TEST_F(SaveTest, CareerBegunAgainBeforeItsFirstSaveHasOneSalvage) {
  // Init does its work again only once this flag is cleared. The first salvage must then be
  // replaced, not added a second time.
  Player::initialized = false;
  Player::Init();
  EXPECT_EQ(Player::GetMissionsNum(), 1);
}

TEST_F(SaveTest, NewCareerAndDefeatTakeOverNothingThatWasNotSaved) {
  MoveFleetTo(kSpanishTown);
  Player::Save();
  // These values live in statics of several classes, outside the save text, so loading does not
  // overwrite them by itself. They have to be reset explicitly, both on a load and for a new
  // career.
  const auto spoil = [] {
    Window_Crew::area = Player::lastshopTransactionArea = kSpanishTown;
    TaskManager::movedCargo = true;
    Player::towns = {kBritishTown};
    SideQuestsManager::solvedQuests[3] = {17, 40};
  };
  const auto expectClean = [] {
    EXPECT_EQ(std::tuple(Window_Crew::area, Player::lastshopTransactionArea), std::tuple(-1, -1));
    EXPECT_FALSE(TaskManager::movedCargo);
    EXPECT_TRUE(Player::towns.empty() && SideQuestsManager::solvedQuests.empty());
  };
  spoil();
  // Set outside spoil because it follows another rule: a load leaves it alone and only a new
  // career resets it.
  Ship_UI_BuyMap::lastPort = kSpanishTown;
  ASSERT_TRUE(Player::Load());
  expectClean();
  EXPECT_EQ(Ship_UI_BuyMap::lastPort, kSpanishTown) << "where he would sell a second chart";
  spoil();
  Player::ClearSavegame(false);
  Player::Init();
  expectClean();
  EXPECT_EQ(Ship_UI_BuyMap::lastPort, -1);
}

TEST_F(SaveTest, EveryFieldIsReadIntoItsPlaceAndWrittenBackByteForByte) {
  ASSERT_TRUE(Player::LoadFromString(kSave));
  // The round trip comes first, as it covers every field at once. It would still pass if two
  // fields were swapped in both reading and writing, which is what the checks of single members
  // below are for.
  EXPECT_EQ(Player::GetSaveString(), kSave);

  EXPECT_TRUE(Player::upgrade.Has(eSkill::quickExp));
  EXPECT_EQ(std::tuple(Player::reputationPortugal, Player::reputationHaiti, Player::reputationUSA),
            std::tuple(61, 62, 63));
  EXPECT_EQ(std::tuple(Player::reputationSmuggler, Player::reputationFerry, Player::GetRubyCount()),
            std::tuple(11, 12, 2));
  EXPECT_EQ(Player::netBannedPlayersNames, std::vector<std::string>{"Bob"});
  EXPECT_EQ(Player::CountPurchasedInApps("SKU"), 1);
  EXPECT_EQ(Player::unknownRestOfSave, "newer;;fields");
  const Manifest& ketch = *Player::manifest[0];
  EXPECT_EQ(std::tuple(ketch.crew, ketch.sail, ketch.sailBack, ketch.hull, ketch.hullLeft),
            std::tuple(20, 25, 26, 30, 31));
  EXPECT_EQ(ketch.hold->GetCount(eCargo::rum), 2);
  // The stored 255 has only its lowest byte set, and that byte is the first component of the
  // colour.
  EXPECT_EQ(ketch.customColors->at(1), Rgb(1, 0, 0, 0));
}

TEST_F(SaveTest, OlderSaveKeepsDefaultsAndHasItsShipsBroughtUpToDate) {
  // Area 250 is no place where the fleet can stay, so loading is expected to move it to 101. The
  // text also lacks the version marks at the end, which makes the ship updates run and leaves the
  // ketch undamaged.
  Player::StoreGameSave(WithField(kHead + kOldTail, ';', 2, "250"));
  Restart();
  EXPECT_EQ(Player::area, 101);
  EXPECT_EQ(Player::reputationFerry, 12);
  EXPECT_EQ(Player::reputationCaptain, Player::defReputationCaptain);
  EXPECT_FALSE(Player::manifest[0]->IsShipDamaged());
}

TEST_F(SaveTest, HandsStayAboardAMerchantThatOnceHadMoreBerths) {
  constexpr int kCoastingKetch = 301, kFormerCrew = 18;
  Player::AddManifest(Manifest::NewShip(kCoastingKetch));
  const size_t last = Player::manifest.size() - 1;
  // The limit on loading is the former crew: 18 stays 18, while 500 is cut down to 18 and not to a
  // smaller present-day number.
  for (const int saved : {kFormerCrew, 500}) {
    Player::manifest[last]->crew = saved;
    ASSERT_TRUE(Player::LoadFromString(Player::GetSaveString()));
    EXPECT_EQ(Player::manifest[last]->crew, kFormerCrew);
  }
}

TEST_F(SaveTest, GunsWithoutAPortLieInTheHoldOfAnOldBombKetch) {
  constexpr int kBombKetch = 351, kFormerBroadside = 7;
  Player::AddManifest(Manifest::NewShip(kBombKetch));
  const size_t last = Player::manifest.size() - 1;
  const int ports = Player::manifest[last]->guns[0];
  Player::manifest[last]->guns[0] = Player::manifest[last]->guns[1] = kFormerBroadside;
  // The second load must find nothing left to move. Each side gives up 7 minus its ports, so the
  // hold gets twice that number once, and a repeated correction would change the count.
  for (int load = 0; load < 2; ++load) {
    ASSERT_TRUE(Player::LoadFromString(Player::GetSaveString()));
    EXPECT_EQ(Player::manifest[last]->guns[0], ports);
    EXPECT_EQ(Player::manifest[last]->hold->GetCount(eCargo::cannon), 2 * (kFormerBroadside - ports));
  }
}

TEST_F(SaveTest, AFirstRateIsNotTakenForAPiratesThreeDecker) {
  using enum eUpgrade;
  // Twelve combinations of type, hold fitting and remaining guns. Whatever she carries, each ship
  // has to come back under her own type, with hull and guns unchanged, even after a second save
  // and load.
  for (const int type : {ShipData::piratesThreeDecker, ShipData::firstRate}) {
    for (const eUpgrade hold : {speed, cargo1, cargo2}) {
      for (const int gunsLeft : {0, ShipData::Get(type).guns[0]}) {
        const ManifestPtr ship = Manifest::NewShip(type);
        for (const eUpgrade fitting : {cannonFront, cannonBack, hold}) ship->AddUpgrade(fitting);
        ship->SetGuns(batteryDirection::right, gunsLeft);
        ship->SetGuns(batteryDirection::left, 0);
        ship->AddCannon();  // At sea, where the hold keeps its size.
        ship->hull = 100;
        const int guns = ship->GetTotalGunsCount();
        Player::AddManifest(ship);
        for (int load = 0; load < 2; ++load) ASSERT_TRUE(Player::LoadFromString(Player::GetSaveString()));
        // The new ship was appended last and loading keeps the order, so the last entry is the one
        // under test even though earlier rounds left theirs in the fleet.
        const Manifest& loaded = *Player::manifest[Player::manifest.size() - 1];
        EXPECT_EQ(std::tuple(loaded.typeID, loaded.hull, loaded.GetTotalGunsCount()), std::tuple(type, 100, guns));
      }
    }
  }
}

TEST_F(SaveTest, ASaveNamesFirstRatesAsEarlierReleasesDo) {
  Player::AddShip(ShipData::firstRate)->hull = 350;  // Once a whole one had no more.
  const std::vector<int> plans{951, 40, ShipData::firstRate, 90}, works{ShipData::firstRate, 4, 0};
  Player::shipPlans = plans;
  Player::shipPlansDeveloped = works;
  const std::string save = Player::GetSaveString();
  // The number must be absent from the whole text, plans and works included, not only from the
  // ship's record.
  EXPECT_FALSE(Str::Contains(save, "1252"));
  for (const char* number : {"1251", "1252"}) {  // One release stored her by a number of her own.
    // Replace changes each occurrence, so the ship, her plan and the work on it are all read under
    // the same number. Either number has to lead to firstRate.
    ASSERT_TRUE(Player::LoadFromString(Str::Replace(save, "1251", number)));
    const Manifest& loaded = *Player::manifest[1];
    EXPECT_EQ(std::tuple(loaded.typeID, loaded.hull), std::tuple(ShipData::firstRate, 350));
    EXPECT_EQ(std::tuple(Player::shipPlans, Player::shipPlansDeveloped), std::tuple(plans, works));
  }
}

TEST_F(SaveTest, MalformedSaveChangesNothing) {
  // Comparing complete save texts shows that a refused load left no field half applied, including
  // those that stood before the damaged one.
  const std::string before = Player::GetSaveString();
  const std::string damaged[] = {WithField(kSave, ';', 0, "2"),
                                 WithField(kSave, ';', 1, "much"),
                                 WithField(kSave, ';', 12, "99"),
                                 WithField(kSave, ';', 23, "2000000000"),
                                 WithField(kSave, ';', 25, "b,0,16,1,0,0,"),
                                 kHead + "900;160;",
                                 kHead + "2;160;x;",
                                 kSave.substr(0, 120),
                                 ";"};
  for (const std::string& text : damaged) {
    EXPECT_FALSE(Player::LoadFromString(text)) << text;
    EXPECT_EQ(Player::GetSaveString(), before);
  }
}

TEST_F(SaveTest, SaveCutOffAnywhereIsRefusedOrReadSafely) {
  for (size_t length = 0; length < kSave.size(); ++length) {
    // Refusal is a valid result for a cut text. Some cuts are accepted, for instance the one right
    // after kOldTail, which is a complete older save. Whatever is accepted must pass the repairs
    // and then produce a text that loads again.
    if (!Player::LoadFromString(kSave.substr(0, length))) continue;
    Player::PostLoadProcess();
    EXPECT_TRUE(Player::LoadFromString(Player::GetSaveString())) << length;
  }
}

TEST_F(SaveTest, UnreadableSaveIsBackedUpBeforeANewGameReplacesIt) {
  // The first text comes twice because starting again with the same unreadable save must not use
  // up another backup. Only the different third text goes to the second slot; without that check,
  // the slot would hold a copy of the first.
  for (const char* save : {"3;5000;broken", "3;5000;broken", "4;6000;newer"}) {
    Player::StoreGameSave(save);
    Restart();
    EXPECT_EQ(Player::GetGold(), 10);
  }
  EXPECT_EQ(Prefs::GetString("SaveGameUnreadable"), "3;5000;broken");
  EXPECT_EQ(Prefs::GetString("SaveGameUnreadable2"), "4;6000;newer");
  EXPECT_TRUE(WasLogged("cannot be read"));
}

TEST_F(SaveTest, ThePlayerIsToldOfAnUnreadableCareerAndKeepsWhatHeEarnsBesideIt) {
  // Puts Player in the state of the main menu, with no career in memory, so that the stored text
  // is all there is to go by.
  Player::ClearAllMembers();
  Player::StoreGameSave("4;5000;of a newer version;");
  Build(R"(<Use template="ui/Camera"/>)");
  Build(R"(<Use template="SaveTrouble"/>)");
  RunFrames(2);
  EXPECT_TRUE(Shows("Notice"));

  Player::AddRewardFromMainMenu(50);
  Player::Init();
  // The new career starts with 10 gold and takes over the 50 that were earned while the stored one
  // could not be read.
  EXPECT_EQ(Player::GetGold(), 60);
  RunFrames(2);
  EXPECT_FALSE(Shows("Notice"));
}

TEST_F(SaveTest, WhatIsKeptBesideTheSaveIsNotTakenForAnotherCareers) {
  MoveFleetTo(kSpanishTown);
  Player::SetPortGoods(kSpanishTown, eCargo::rum, eCargo::wood);
  TaskManager::abordageDone = true;
  Player::Save();
  // Taken as text so that the same save can be stored again after a foreign one was loaded.
  const std::string own = Player::LoadGameSave();
  const auto load = [](const std::string& save) {
    Player::StoreGameSave(save);
    Restart();
    return TaskManager::abordageDone;
  };
  // The foreign career is loaded first. It must neither take over the flag nor erase the record,
  // or the second load of the rightful save would find nothing.
  EXPECT_FALSE(load(WithField(own, ';', 13, "#!77")));
  EXPECT_TRUE(load(own));
}

TEST_F(SaveTest, APortRemembersHimThroughARestart) {
  MoveFleetTo(kSpanishTown);
  // A reference into the static career. Restart fills the same object again, so it stays valid
  // throughout the test, while the shop it points to is replaced.
  Visit& visit = Player::career.business.visit;
  visit.shop = BData::Construct(eBuilding::Warehouse);
  visit.shop->hold->StartShop();
  const int room = visit.shop->hold->GetSize();
  visit.shop->hold->ClearCargo(eCargo::wood);
  visit.rumourPrice = {7, 0, 30};
  const std::vector<std::string> reports{"The Anne;\nis, back", "", " "};
  // The character 1f separates the fields of the port record. A report that contains it therefore
  // comes back with a space in its place, as the third entry of reports expects. Semicolons, line
  // breaks and empty reports must survive as they are.
  Player::independentMissionsReport = {reports[0], "", "\x1f"};
  Player::Save();
  Restart();
  ASSERT_TRUE(visit.shop);
  // StartShop is called as on entering the shop. Stock that was restored must not be filled up
  // again, so the wood that was sold out stays at 0.
  visit.shop->hold->StartShop();
  EXPECT_EQ(std::tuple(visit.shop->hold->GetCount(eCargo::wood), visit.shop->hold->GetSize()), std::tuple(0, room));
  EXPECT_GT(visit.shop->hold->GetCount(eCargo::sugar), 0);
  EXPECT_EQ(visit.rumourPrice[2], 30);
  EXPECT_FALSE(visit.matchShop);
  EXPECT_EQ(Player::independentMissionsReport, reports);

  Player::AddShip(201)->area = kBritishTown;
  Player::SetNextLocation(Map::GetLocation(kBritishTown));
  Player::SwitchToTown();
  // Save is not called here. Had SwitchToTown not stored the move, this would bring back the
  // Spanish shop with its wood still missing.
  Restart();
  ASSERT_TRUE(visit.shop);
  visit.shop->hold->StartShop();
  EXPECT_GT(visit.shop->hold->GetCount(eCargo::wood), 0) << "another port's";

  Player::Save();
  Player::ClearSavegame(false);
  Player::Init();
  MoveFleetTo(kSpanishTown);
  EXPECT_FALSE(visit.shop) << "a new career";
}

TEST_F(SaveTest, AGarbledPortRecordCostsNothingButItself) {
  MoveFleetTo(kSpanishTown);
  Visit& visit = Player::career.business.visit;
  // Both shops are filled so that the record contains the fields of each and the loops below
  // damage them all.
  for (ManifestPtr* shop : {&visit.shop, &visit.matchShop}) {
    *shop = BData::Construct(eBuilding::Warehouse);
    (*shop)->hold->StartShop();
  }
  Player::independentMissionsReport = {"The Anne is back"};
  Player::SetGold(1234);
  Player::Save();
  const std::string record = Prefs::GetString("PortRecord");
  const auto load = [](const std::string& garbled) {
    Prefs::SetString("PortRecord", garbled);
    Restart();
    EXPECT_EQ(Player::GetGold(), 1234);
  };
  // Every possible cut is tried, then every field with an empty, non-numeric, negative, huge and
  // overflowing value. In each case the gold from the save proper has to be intact.
  for (size_t length = 0; length < record.size(); ++length) load(record.substr(0, length));
  // A text with n separators has n + 1 fields, hence the comparison with less or equal.
  for (size_t field = 0; field <= size_t(std::ranges::count(record, '\x1f')); ++field) {
    for (const char* value : {"", "x", "-7", "2000000000", "99999999999"})
      load(WithField(record, '\x1f', field, value));
  }
}

TEST_F(SaveTest, WhatThePortOfAnOlderReleaseRemembersIsRead) {
  MoveFleetTo(kSpanishTown);
  Player::Save();
  // Leaves only the two older keys to be read, as a record in the present form would otherwise
  // answer for the same port.
  Prefs::DeleteKey("PortRecord");
  // Area, day and hour tie a record to the save it was written with, so they have to match the
  // save made above.
  const std::string place = fmt::format("{},{},{},", Player::area, Player::day, Player::hour);
  // The 9 stands for rum and the -1 for eCargo::num, which means no such cargo.
  Prefs::SetString("PortGoods", place + "9,-1,1,0," + Player::netName + ",1");
  // Written with bars for legibility and then converted to the real separator. After 250 and 25
  // come fourteen cargo amounts, from 3 at index 0 to 4 at index 13, then the number of reports
  // and the reports themselves.
  Prefs::SetString("PortNews", Str::Replace(place + "|" + Player::netName +
                                                "|250|25|3|0|0|0|0|0|0|0|0|0|0|0|0|4|1|The Anne is back|",
                                            "|", "\x1f"));
  Restart();
  EXPECT_EQ(std::tuple(Player::expensiveCargo, Player::cheapCargo), std::tuple(eCargo::rum, eCargo::num));
  EXPECT_EQ(std::tuple(TaskManager::attackTown, TaskManager::abordageDone), std::tuple(true, false));
  EXPECT_EQ(Player::lastshopTransactionArea, kSpanishTown);
  EXPECT_EQ(std::tuple(Player::infoMerchantsAutoGold, Player::infoMerchantsExtraAutoGold), std::tuple(250, 25));
  EXPECT_EQ(std::tuple(Player::infoMerchantsAutoCargo[0], Player::infoMerchantsAutoCargo[13]), std::tuple(3, 4));
  EXPECT_EQ(Player::independentMissionsReport, std::vector<std::string>{"The Anne is back"});
}

TEST_F(SaveTest, AnEndedCareerIsGoneAtOnce) {
  MoveFleetTo(kSpanishTown);
  Player::Save();
  Player::ClearSavegame(false);
  // Reads the file again, so the removal must already be on disk and not only in memory.
  Prefs::Reload();
  EXPECT_FALSE(Player::HaveGameSave());
}

TEST_F(SaveTest, ShipNameCanNeitherBreakTheSaveNorPoseAsItsOwner) {
  CloudSave_UserSession::logged_account_id = 42;
  // Contains both separators and the mark that precedes the account number in a save. A search
  // that found the name first would return 7 instead of 42.
  Player::manifest[0]->myName = "a;5@J8#S$3-7;b,c";
  Player::manifest[0]->inAppPurchaseInfo = "from;a gift";
  const std::string save = Player::GetSaveString();
  EXPECT_EQ(Player::GetSaveCloudUserId(save), 42u);
  EXPECT_TRUE(Player::LoadFromString(save));
}

TEST_F(SaveTest, LoadPutsTheCalendarBack) {
  MoveFleetTo(kSpanishTown);
  Player::Save();
  // Day 3000 falls in 1776. GameDate holds the date it last worked out, so a load that restored
  // only Player::day would leave the year wrong.
  Player::day = 3000;
  GameDate::Init();
  ASSERT_TRUE(Player::Load());
  EXPECT_EQ(GameDate::year, 1768);
}

TEST_F(SaveTest, LoadRepairsTheFleet) {
  MoveFleetTo(kSpanishTown);
  AddBuilding(eBuilding::Farm);
  Player::manifest[0]->uid = 0;  // As buildings have.
  // Three areas where a ship cannot stay. All three ships are expected in base 0 after the load,
  // and the shared uid of 0 has to be replaced by four different ones.
  for (const int area : {250, 1003, -100}) {
    const ManifestPtr ship = Player::AddShip(201);
    ship->area = area;
    ship->uid = Player::manifest[0]->uid;
  }
  // One base may keep one warehouse. The level 3 one has to win, with 12000 of room.
  for (const int level : {1, 2, 3}) {
    const ManifestPtr warehouse = AddBuilding(eBuilding::Warehouse);
    warehouse->area = 0;
    warehouse->b_level = level;
  }
  Player::Save();
  Restart();

  std::set<int> uids;
  for (const ManifestPtr& ship : Player::GetShipsManifestsInArea(0)) uids.insert(ship->uid);
  uids.insert(Player::manifest[0]->uid);
  EXPECT_EQ(uids.size(), 4u);
  EXPECT_FALSE(uids.contains(0));
  Player::area = 0;
  // Three ships, the farm and the one remaining warehouse. With all three warehouses kept it would
  // be 7.
  EXPECT_EQ(Player::GetNumberOfManifestsInThisArea(), 5);
  EXPECT_TRUE(Player::GetBuildingManifestInThisBase(eBuilding::Farm));
  EXPECT_EQ(Player::GetWarehouseManifestInThisBase()->hold->GetSize(), 12000);
}

TEST_F(SaveTest, FullyArmedShipOfAnOlderReleaseGetsItsNewGuns) {
  const ManifestPtr ship = Player::AddShip(1282);
  ship->guns[0] = ship->guns[1] = 63;
  const ManifestPtr unbored = Player::AddShip(1282);
  unbored->RemoveUpgrade(eUpgrade::cannonFront);
  unbored->guns = {50, 50, 4, 0};  // Without the ports for those at the bow.
  const std::string save = Player::GetSaveString();
  // Cuts the text just before a version mark, so that it reads as a save to which the matching
  // update has not been applied.
  Player::StoreGameSave(save.substr(0, save.find("ver_9.7")));
  Restart();
  EXPECT_EQ(Player::manifest[1]->GetGunsCount(batteryDirection::left), 64);
  EXPECT_EQ(Player::manifest[2]->hold->GetSize(), ShipData::GetCargoSize(*Player::manifest[2]));
}

TEST_F(SaveTest, SavePointsWriteOnlyWhereTheyMay) {
  Player::Save();
  Player::SaveAfterReward();
  EXPECT_TRUE(TakeError("SaveAfterReward - !IsInBaseOrTown"));
  MoveFleetTo(kSpanishTown);
  Player::attackTown = true;
  Player::Save();
  // This also covers the first Save at sea: neither that one nor the one during the attack may
  // have written anything.
  EXPECT_FALSE(Player::HaveGameSave());
  Player::attackTownVictory = true;
  Player::Save();
  EXPECT_TRUE(Player::HaveGameSave());
}

TEST_F(SaveTest, MainMenuWorksOnTheStoredText) {
  Player::ClearAllMembers();
  Player::AddRewardFromMainMenu(50);
  // Two starts show that the reward is not used up by the first. The career is not stored yet, so
  // the 50 would otherwise be lost on the second start.
  for (int start = 0; start < 2; ++start) {
    Restart();
    EXPECT_EQ(Player::GetGold(), 60) << "it waits for the first save";
  }
  MoveFleetTo(kSpanishTown);
  Player::Save();
  Restart();
  // Once the career is saved with the reward in it, the reward must be gone from its own place, or
  // the gold would rise to 110.
  EXPECT_EQ(Player::GetGold(), 60);

  Player::ClearAllMembers();
  EXPECT_FALSE(Player::HasRemovedAds());
  Player::StoreGameSave(kSave);
  Player::AddRewardFromMainMenu(50);
  // The stored 1234 becomes 1284 and the rest of the text stays byte for byte, as no career is
  // loaded to write it anew.
  EXPECT_EQ(Player::LoadGameSave(), WithField(kSave, ';', 1, "1284"));
  EXPECT_TRUE(Player::HasRemovedAds());
}

TEST_F(SaveTest, CloudGetsTheStoredSaveStampedWithItsOwner) {
  EXPECT_EQ(Str::Split(Player::ExportCloudSave(), ';')[13], "0");
  EXPECT_FALSE(Player::HaveGameSave());

  // Stores the career although the fleet is at sea, which gives the export a stored text to work
  // on.
  Player::SaveInPoker();
  CloudSave_UserSession::logged_account_id = 4000000000;
  Player::AddGold(5);  // At sea, where nothing is safe yet.
  const int stored = Str::ParseInt(Str::Split(Player::LoadGameSave(), ';')[1]).value();
  const std::string stamped = Player::ExportCloudSave();
  EXPECT_EQ(Str::Split(stamped, ';')[1], std::to_string(stored));
  EXPECT_EQ(Player::GetSaveCloudUserId(), 4000000000);
  Player::AddGold(5);
  // The export follows what is stored, so gold gained in memory since then must not appear in it.
  EXPECT_EQ(Player::ExportCloudSave(), stamped);
}

TEST_F(SaveTest, MalformedItemIsRefusedUntouched) {
  const std::string fields[] = {"",
                                "s,1,101,Short,304",
                                "b,0,99,1,0,0,",
                                "b,0,0,1,0,0,",
                                WithField(kKetch, ',', 5, "many"),
                                WithField(kKetch, ',', 15, "cc2000000000"),
                                WithField(kKetch, ',', 15, "cc-1"),
                                Str::Replace(kKetch, "ss1", "ss9")};
  for (const std::string& field : fields) {
    Manifest item;
    EXPECT_FALSE(item.LoadFromString(field)) << field;
    // The default name shows that nothing was copied into the item before the fault was found.
    EXPECT_EQ(item.myName, "name");
  }
}

TEST_F(SaveTest, ShipIsCorrectedAsItIsRead) {
  const ShipDataElement& row = ShipData::Get(304);
  Manifest ship;
  const std::string overloaded = WithField(WithField(WithField(kEmptyHold, ',', 0, "-5"), ',', 5, "2"), ',', 13, "500");
  ASSERT_TRUE(ship.LoadFromString(
      fmt::format("s,1,0,Old,304,1,999,-4,{},9,99,4,0,0,7,0,1,{},ss0,0,7,-2,3,-1", row.hull - 1, overloaded)));
  // Saved sail 999 is cut to the table value, -4 is raised to 0, 99 guns are cut to the ports, and
  // a hull one below the table is brought up to it.
  EXPECT_EQ(std::tuple(ship.sail, ship.sailBack, ship.hull, ship.guns[0]),
            std::tuple(row.sail, 0, row.hull, row.guns[0]));
  EXPECT_FALSE(ship.activeShip);
  EXPECT_EQ(ship.hold->CargoText(), "wood 2, ");
  // The last four fields are the ammunition of the batteries: 7 and -2 are out of range and become
  // 0, while 3 and -1 are kept.
  EXPECT_EQ(ship.batteryAmmoType, (std::array{0, 0, 3, -1}));
  EXPECT_FALSE(ship.customColors);
  EXPECT_TRUE(Str::Contains(ship.GetSaveString(), ",ss0,"));
}

TEST_F(SaveTest, ThePlayerIsToldWhyNothingIsSavedUntilItIs) {
  Build(R"(<Use template="ui/Camera"/>)");
  Build(R"(<Use template="SaveTrouble"/>)");
  Build(R"(<Use template="sea/overlays/CloseWarning" wayOut="."/>)");
  EXPECT_FALSE(CloseRequest::IsQuestioned());
  // A folder in the way of the file.
  const std::filesystem::path file = DataFolder() + "/prefs";
  Prefs::SetString("SaveGame", "old");
  ASSERT_TRUE(Prefs::Save());
  std::filesystem::remove(file);
  // The inner folder keeps the outer one from being empty, so a plain remove cannot clear the way
  // for the new file.
  std::filesystem::create_directories(file / "full");

  Prefs::SetString("SaveGame", "new");
  EXPECT_FALSE(Prefs::Save());
  EXPECT_TRUE(TakeError("cannot save"));
  RunFrames(2);
  ASSERT_TRUE(Shows("Notice"));
  EXPECT_TRUE(Str::Contains(Part("Notice/Text").Require<Text>().text, Prefs::Trouble().message()));
  EXPECT_TRUE(CloseRequest::IsQuestioned()) << "before he closes the game";
  RunSeconds(3);
  EXPECT_FALSE(CloseRequest::IsQuestioned()) << "twice";

  std::filesystem::remove_all(file);
  // The test makes no further call to Prefs::Save. The write has to be repeated by the running
  // game, and the notice goes once it succeeds.
  EXPECT_TRUE(RunUntil([] { return !Shows("Notice"); }));
  Prefs::Reload();
  EXPECT_EQ(Prefs::GetString("SaveGame"), "new");
}

}  // namespace
