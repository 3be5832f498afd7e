/*
 * Passes on the engine's current screen size, without caching it.
 */
#include "ui/layout/MUI_Screen.h"

#include "engine/render/Screen.h"

int MUI_Screen::width() { return Screen::Width(); }

int MUI_Screen::height() { return Screen::Height(); }
