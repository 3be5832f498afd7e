#pragma once

#include "engine/Engine.h"

/// On arrival in port, hands over the items that the account server has granted.
Task CheckAddItemsFromCloud();

/// Gives the player every entry of a list such as "gold=500;(prize)rubins=2;plans=304-50;*;<product id>",
/// and returns the message that tells him so.
std::string GrantItems(const std::string& list);
