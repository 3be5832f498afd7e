#pragma once

#include "engine/Engine.h"

/// On arrival in port, grants the products won with promotional codes.
Task CheckAddItemsFromPromoSku();

/// On arrival in port, tells once in a run that the offer wall pays double.
Task ShowOfferWallPromotion();
