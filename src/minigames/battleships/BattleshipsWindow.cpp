#include "minigames/battleships/BattleshipsWindow.h"

COMPONENT(BattleshipsWindow);
