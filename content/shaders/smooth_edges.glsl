// Anti-aliasing after the fact, for machines where multisampling is too dear: shows _MainTex, blurred along its edges.
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
uniform vec2 _TexelSize;

vec4 at(vec2 place) { return textureLod(_MainTex, place, 0.0); }

void main() {
  // Single texels are cheap to read, and will do to find the edges.
  ivec2 here = clamp(ivec2(vUv / _TexelSize), ivec2(1), textureSize(_MainTex, 0) - 2);
  float sw = texelFetch(_MainTex, here + ivec2(-1, -1), 0).g, se = texelFetch(_MainTex, here + ivec2(1, -1), 0).g;
  float nw = texelFetch(_MainTex, here + ivec2(-1, 1), 0).g, ne = texelFetch(_MainTex, here + ivec2(1, 1), 0).g;
  vec2 along = vec2(nw + ne - sw - se, nw + sw - ne - se);
  float edge = step(0.1, abs(along.x) + abs(along.y));
  // The nearer an edge is to level or upright, the longer its steps, and the farther the blur reaches.
  along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.08), -2.5, 2.5) * (0.35 * edge);
  fragColor = 0.5 * (at(vUv + along * _TexelSize) + at(vUv - along * _TexelSize));
}
#endif
