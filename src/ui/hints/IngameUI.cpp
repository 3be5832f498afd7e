/*
 * Registers the component through which other code toggles the HUD root.
 */
#include "ui/hints/IngameUI.h"

COMPONENT(IngameUI);
