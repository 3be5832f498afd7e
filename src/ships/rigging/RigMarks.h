// The marks that say where a part of the rigging sits, what it is and where ropes attach to it.
#pragma once

#include "engine/core/Enum.h"

/// From bow to stern: `grot_mast` is the main mast and `bezan_mast` the mizzen.
ENUM(RigSegment, bow, fore_mast, grot_mast, bezan_mast, aft_mast);
ENUM(RigLevel, deck, first, second, third, fourth);
/// A `backyard` is the boom or gaff of a fore-and-aft sail.
ENUM(RigType, mast, yard, sail, backyard, frontsail, shrouds, flag, other);
/// A `fok` is a jib or staysail, a `gafel` a gaff sail and a `jonk` a battened lug sail.
ENUM(SailType, none, square, trapez, fok, gafel, latin, jonk);
ENUM(RopeHook, center, top, bottom, right, left, num);
