#pragma once

/// Tells a player who cannot send gifts yet what it takes, and leads him to the store.
void OfferGiftGiver();
