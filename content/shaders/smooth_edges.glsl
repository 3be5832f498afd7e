// Anti-aliasing after the fact, for machines where multisampling is too dear: blurs _MainTex along
// its edges, and leaves every other pixel as it is.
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
  if (abs(along.x) + abs(along.y) < 0.06) discard;
  // The nearer an edge is to level or upright, the longer its steps, and the farther the blur reaches.
  along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.06), -2.5, 2.5);
  fragColor = 0.3 * (at(0.17 * along) + at(-0.17 * along)) + 0.2 * (at(0.55 * along) + at(-0.55 * along));
}
#endif
