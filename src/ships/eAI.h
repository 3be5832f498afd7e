#pragma once

#include "engine/core/Enum.h"

/// What a computer captain is told to do. Two are only requests: `cargo` is an escape under little sail, and
/// `attackWeaker` an attack that turns into an escape on meeting a stronger player.
ENUM(eAI, attack, escape, stay, cargo, sailAway, follow, attackWeaker);
