#pragma once

#include "engine/core/Enum.h"

// clang-format off
/// The crew's calls and other alerts that `SoundManager` plays. Each group starts after a multiple of 50.
ENUM(eSoundFX,
     none = 0,
     land_ho = 51, run_aground, ship_horizon, enemy_horizon, wreckage_horizon, survivor_horizon, barrels_warning,
     item_found, treasure_island_found,
     oil_out = 101, powder_barrel_out, start_armed, set_ammo, fire, under_attack, enemy_sunk,
     throw_hooks = 151, hooks_incoming, boarding_player_attack, boarding_enemy_attack, boarding_saber,
     boarding_pistols, boarding_muskets, boarding_falconets, boarding_fail, boarding_win,
     ship_damage_20 = 201, ship_damage_10, ship_damage_0, repair_sails, repair_front_sail, repair_back_sail,
     front_sail_destroyed, back_sail_destroyed, zero_canonballs, zero_chainballs, zero_grapeshots, zero_bombs,
     stop_sail = 251, set_sail, full_speed_sail, in_irons,
     rum = 301, rum_drinked, new_mission, mission_updated, treasure_found, treasure_fail, check_out,
     mission_succeed, mission_failed);
// clang-format on
