#pragma once

#include "engine/core/Time.h"

/// How often the chat button blinks for a line that the player has not seen.
inline constexpr int kChatBlinks = 5;

/// When something that blinks for attention, and has just become visible or hidden, flips again.
inline double NextBlink(bool visible) { return Time::Now() + (visible ? 0.8f : 0.5f); }
