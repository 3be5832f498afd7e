// A flag: its picture, cut to one of the four stages of wear that lie side by side in _AlphaTex.
// ON_SCREEN leaves out the light of the scene.
#include "surface.glsl"
#include "lighting.glsl"

VARYING vec2 vWearUv;

#ifdef VERTEX
uniform vec4 _AlphaTex_ST;

void main() {
  emitVertex(toWorld(aPosition));
  // The inset keeps the neighbouring stage from bleeding in at the edges.
  vWearUv = vec2(0.002 + aUv.x * 0.246, aUv.y) + _AlphaTex_ST.zw;
}
#else
uniform sampler2D _AlphaTex;

void main() {
  float whole = texture(_AlphaTex, vWearUv).a;
  vec4 cloth = vColor * texture(_MainTex, vUv);
#ifdef ON_SCREEN
  fragColor = vec4(cloth.rgb, cloth.a * whole);
#else
  if (whole < 0.5) discard;
  // Bunting is thin: the sun shines through it from behind.
  vec3 light = max(lightAt(vWorld, facingNormal()), 0.8 * lightAt(vWorld, -facingNormal()));
  vec4 haze = hazeAt(vWorld);
  fragColor = vec4(mix(cloth.rgb * light, haze.rgb, haze.a), 1.0);
#endif
}
#endif
