#pragma once

/// Shows the ad between two scenes of a voyage, or has the next scene offer a rewarded one in its place.
void PlaceArrivalAd(bool mayBeRewarded);
