#include "missions/quests/Window_Quest.h"

COMPONENT(Window_Quest);
