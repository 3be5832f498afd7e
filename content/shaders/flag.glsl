// Bunting that ripples away from its hoist. _AlphaTex holds four stages of wear side by side, and
// its offset picks one.
#include "surface.glsl"
#include "lighting.glsl"

VARYING vec2 vWearUv;
VARYING vec4 vHaze;

#ifdef VERTEX
uniform vec4 _AlphaTex_ST;

void main() {
  float size = length(_Model[1].xyz);
  float phase = aUv.x * 8.0 + aUv.y * 2.2 - _Time * 6.0 + size * 5.0;
  vec3 ripple = normalize(_NormalMatrix * aNormal) * (0.17 * sin(phase) + 0.03 * sin(2.3 * phase));
  ripple.y += 0.07 * sin(phase * 0.7) - 0.2 * aUv.x;
  // Only the flag mesh asks for waves; on a plain quad in a window the flag lies flat.
  float flying = 1.0 - aColor.a;
  emitVertex(toWorld(aPosition) + ripple * size * aUv.x * flying);
  vWearUv = aUv * _AlphaTex_ST.xy + _AlphaTex_ST.zw;
  vec3 light = min(lightAt(vWorld, vec3(0.0, 0.8, 0.0)) + 0.15, 1.05) * (0.84 + 0.17 * cos(phase));
  vColor = vec4(mix(vec3(1.0), light, flying) * _Color.rgb, 1.0);
  vHaze = hazeAt(vWorld) * flying;
}
#else
uniform sampler2D _AlphaTex;

void main() {
  fragColor = vec4(mix(texture(_MainTex, vUv).rgb * vColor.rgb, vHaze.rgb, vHaze.a), 1.0);
  // Last, because a pixel that has lost its neighbours cannot choose a mipmap.
  if (texture(_AlphaTex, vWearUv).a < 0.5) discard;
}
#endif
