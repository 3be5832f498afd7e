#pragma once

#include "engine/Engine.h"

/// On arrival in port, grants the products won with promotional codes.
Task CheckAddItemsFromPromoSku();
/// The account that owns the career is no more: what it has redeemed, and the gifts that it has not answered, are the
/// next one's.
void LeaveItemsToNextAccount();

/// On arrival in port, tells once in a run that the offer wall pays double.
Task ShowOfferWallPromotion();
