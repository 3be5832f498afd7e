/*
 * Registers the compass card and its one scene reference, the eye.
 */
#include "world/treasure/IslandCompass.h"

COMPONENT(IslandCompass, FIELDS(eye));
