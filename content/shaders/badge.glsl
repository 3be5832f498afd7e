// A round, domed badge with a metal rim and a shadow, showing _MainTex over _Ground.
#include "surface.glsl"

VARYING vec2 vDisc;

#ifdef VERTEX
void main() {
  emitVertex(toWorld(aPosition));
  vDisc = aUv * 2.0 - 1.0;
}
#else
uniform vec4 _Rim, _Ground;

float inside(float radius, float edge) { return clamp((edge - radius) / fwidth(radius) + 0.5, 0.0, 1.0); }

void main() {
  float radius = length(vDisc);
  float light = dot(vDisc, vec2(-0.35, 0.6));
  vec4 picture = texture(_MainTex, vUv);
  vec3 face = mix(_Ground.rgb, picture.rgb * vec3(1.0, 0.97, 0.9), picture.a) * (0.98 + 0.3 * light);

  const vec3 ink = vec3(0.15, 0.1, 0.06);
  vec3 color = mix(ink, _Rim.rgb * (0.92 + 0.55 * light), inside(radius, 0.8));
  color = mix(mix(color, ink, inside(radius, 0.68)), face, inside(radius, 0.64));
  float shadow = 0.5 * (1.0 - smoothstep(0.72, 0.94, length(vDisc - vec2(0.04, -0.06))));
  fragColor = vec4(color, max(inside(radius, 0.85), shadow)) * vColor;
}
#endif
