/*
 * Runs the three test commands of the main menu in turn and waits until the server's answer to
 * each appears in the log.
 */
#include "NetTest.h"
#include "ui/menu/MainMenu.h"

using MenuTestCommands = NetTest;

TEST_F(MenuTestCommands, EachLogsTheServersAnswer) {
  MainMenu::OnTestCmd1();
  EXPECT_TRUE(Await([this] { return WasLogged("CallbackSendPlayerScore"); }));
  MainMenu::OnTestCmd2();
  EXPECT_TRUE(Await([this] { return WasLogged("CallbackGetPlayerScore  gamesCnt:"); }));
  MainMenu::OnTestCmd3();
  EXPECT_TRUE(Await([this] { return WasLogged("leaderboard "); }));
}
