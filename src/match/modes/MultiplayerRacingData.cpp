/*
 * Registers the course component with the engine, gate list included.
 */
#include "match/modes/MultiplayerRacingData.h"

COMPONENT(MultiplayerRacingData, FIELDS(checkpoints));
