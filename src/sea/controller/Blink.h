#pragma once

#include "engine/core/Time.h"

/// When something that blinks for attention, and has just become visible or hidden, flips again.
inline float NextBlink(bool visible) { return Time::Now() + (visible ? 0.8f : 0.5f); }
