// The colour editor's strips, which run from _ColorStart by _ColorDelta, and its brightness square.
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
uniform vec4 _ColorStart, _ColorDelta, _ColorFull;

void main() {
#ifdef SQUARE
  fragColor = vec4(mix(vec3(1.0), _ColorFull.rgb, vUv.x) * vUv.y, 1.0);
#else
  fragColor = vec4(_ColorStart.rgb + _ColorDelta.rgb * vUv.x, 1.0);
#endif
}
#endif
