// Anti-aliasing after the fact, for machines where multisampling is too dear: finds the direction
// of an edge from four diagonal samples of _MainTex and blurs along it.
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
uniform vec2 _TexelSize;

vec4 at(vec2 offset) { return texture(_MainTex, vUv + offset * _TexelSize); }

void main() {
  vec4 sw = at(vec2(-0.5, -0.5)), se = at(vec2(0.5, -0.5));
  vec4 nw = at(vec2(-0.5, 0.5)), ne = at(vec2(0.5, 0.5));
  vec2 along = vec2(nw.g + ne.g - sw.g - se.g, nw.g + sw.g - ne.g - se.g);
  float contrast = max(abs(along.x), abs(along.y));
  // Where there is no edge both samples land on the pixel itself, which keeps textures sharp.
  along *= 0.7 * smoothstep(0.04, 0.16, contrast) / max(contrast, 1e-4);
  fragColor = 0.5 * (at(along) + at(-along));
}
#endif
