// Anti-aliasing after the fact, for machines where multisampling is too dear: shows _MainTex, blurred along its edges.
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
uniform vec2 _TexelSize;

vec4 at(vec2 offset) { return textureLod(_MainTex, vUv + offset * _TexelSize, 0.0); }

void main() {
  float sw = at(vec2(-0.5, -0.5)).g, se = at(vec2(0.5, -0.5)).g;
  float nw = at(vec2(-0.5, 0.5)).g, ne = at(vec2(0.5, 0.5)).g;
  vec2 along = vec2(nw + ne - sw - se, nw + sw - ne - se);
  float edge = step(0.06, abs(along.x) + abs(along.y));
  // The nearer an edge is to level or upright, the longer its steps, and the farther the blur reaches.
  along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.06), -2.5, 2.5) * (0.35 * edge);
  fragColor = 0.5 * (at(along) + at(-along));
}
#endif
