// Water too deep to see through.
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
uniform vec4 _ColorWater;

void main() { fragColor = vec4(_ColorWater.rgb, 1.0); }
#endif
