// A plate with round corners and a fine edge, on a quad stretched to any shape.
#pragma batch
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
uniform vec4 _Edge;

void main() {
  vec2 halfPixels = 0.5 / fwidth(vUv);
  float corner = min(5.0, halfPixels.y);
  vec2 past = (abs(vUv * 2.0 - 1.0) - 1.0) * halfPixels + corner;
  float depth = corner - length(max(past, 0.0));
  fragColor = mix(_Edge, vColor, clamp(depth - 1.2, 0.0, 1.0));
  fragColor.a *= clamp(depth, 0.0, 1.0);
}
#endif
