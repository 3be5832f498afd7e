// Anything solid, as the sun sees it: only its depth is kept.
#pragma batch
#include "surface.glsl"

#ifdef VERTEX
void main() { gl_Position = _ViewProjection * vec4(toWorld(aPosition), 1.0); }
#else
void main() { fragColor = vec4(1.0); }
#endif
