// Things in a dark room, lit by its point lights alone, which flicker. _Gloss is the strength of their highlights.
#include "surface.glsl"
#include "lighting.glsl"

VARYING float vFlicker;

#ifdef VERTEX
void main() {
  emitVertex(toWorld(aPosition));
  vFlicker = 1.0 + 0.025 * sin(_Time * 9.0) + 0.02 * sin(_Time * 23.0 + 2.0 * sin(_Time * 3.1));
}
#else
uniform vec4 _Emission;
uniform float _Gloss;

const vec3 kDarkness = vec3(0.1, 0.09, 0.12);

void main() {
  vec3 albedo = (vColor * texture(_MainTex, vUv)).rgb;
  vec3 normal = facingNormal();
  vec3 light = pointLights(vWorld, normal) * vFlicker;
  vec3 mirrored = reflect(normalize(vWorld - _CameraPos), normal);
  float glint = 0.0;
  for (int i = 0; i < _PointLightCount; ++i) {
    float alignment = max(dot(mirrored, normalize(_PointLightPos[i].xyz - vWorld)), 0.0);
    glint += alignment / (24.0 - 23.0 * alignment);
  }
  fragColor = vec4(albedo * (kDarkness + light + _Emission.rgb) + _Gloss * glint * light * (0.3 + albedo), 1.0);
}
#endif
