// A patch of churned water on a flat sprite: pale green with air, under a lace that opens as the sprite fades.
// The lace belongs to the sea, so that overlapping patches join into one. RING gathers it at the rim.
#pragma batch
#include "surface.glsl"
#include "lighting.glsl"
#include "lace.glsl"

VARYING vec2 vWater;

#ifdef VERTEX
void main() {
  emitVertex(toWorld(aPosition));
  vWater = (vWorld.xz - _SeaOrigin.xy) / 16.0;
  vColor.rgb *= min(_ColorAmbient.rgb + 0.62 * _ColorSun.rgb, 1.0);
  vColor.a *= 1.0 - hazeAt(vWorld).a;
}
#else
void main() {
  vec2 offset = 2.0 * vUv - 1.0;
  float inside = max(1.0 - dot(offset, offset), 0.0);
#ifdef RING
  inside = smoothstep(0.0, 0.35, inside) * (1.0 - 0.55 * inside);
#endif
  float foam = inside * vColor.a;
  float white = lace(texture(_MainTex, vWater), foam);
  fragColor = vec4(vColor.rgb * mix(vec3(0.3, 0.76, 0.86), vec3(1.0), white), max(0.6 * white, 0.22 * foam));
}
#endif
