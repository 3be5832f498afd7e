#include "minigames/battleships/BattleshipsWindow.h"

COMPONENT(BattleshipsWindow);

void BattleshipsWindow::ReceiveBattleshipsPacket(int, int, int, int, int, const std::string&) {
  // TODO
}
