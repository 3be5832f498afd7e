// Spars, guns, cabins and crew.
#pragma batch
#include "timber.glsl"
