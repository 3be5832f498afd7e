#pragma once

#include "engine/core/Enum.h"

/// The factions: nations 1-13, pirate clans 22-44 and the players of a match; `num` means none. The numbers are saved
/// and sent to other players.
ENUM(eParty, player, british, spain, french, denmark, netherland, portugal, usa, haiti, venezuela, colombia, mexico,
     panama, dominican, whiteFlag, smugglers, freelancer, netPlayer1, netPlayer2, netPlayer3, netPlayer4, wic, pirate1,
     pirate2, pirate3, pirate4, pirate5, pirate6, pirate7, p8, p9, p10, p11, p12, p13, p14, p15, p16, p17, p18, p19,
     p20, p21, p22, lastPirate, netPlayer5, netPlayer6, netPlayer7, netPlayer8, netPlayer9, netPlayer10, num);

inline constexpr int kParties = int(eParty::num);
