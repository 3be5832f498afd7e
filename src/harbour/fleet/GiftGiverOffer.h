#pragma once

/// Tells a player who cannot send gifts yet what it takes, and leads him to the store.
/// Close the calling window first: the box brings back whatever was open when it appeared.
void OfferGiftGiver();
