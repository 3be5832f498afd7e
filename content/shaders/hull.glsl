// A ship's side. It is never batched, which would dye the paint with _Color.
#define HULL
#include "timber.glsl"
