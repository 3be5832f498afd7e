// The white water along a hull: a fringe where it laps, and with speed a bow wave that peels away
// from each side. aUv is metres off the planking and metres aft of the stem; aUv2 is the same as
// shares of the wave's reach and of its length. _Way is 0 at rest and 1 at speed; _Run is metres sailed.
#include "surface.glsl"
#include "lighting.glsl"
#include "lace.glsl"

VARYING vec2 vShare;
VARYING vec2 vWater;

uniform float _Way;

#ifdef VERTEX
uniform float _Run;

void main() {
  emitVertex(toWorld(aPosition));
  vShare = aUv2;
  vWater = vec2(aPosition.x / 11.0, (aPosition.z + _Run) / 20.0);
  vColor = vec4(min(_ColorAmbient.rgb + 0.62 * _ColorSun.rgb, 1.0), 1.0 - hazeAt(vWorld).a);
}
#else
void main() {
  float drift = texture(_MainTex, vWater.yx * 0.5 + 0.02 * _Time).r - 0.5;
  float aft = vShare.y;
  float across = vShare.x / (0.35 + 0.55 * _Way) + 0.45 * drift;

  float fringe = mix(0.3, 0.9, smoothstep(0.0, 0.35, _Way)) * (1.0 - smoothstep(0.2, 1.9, vUv.x - 1.5 * drift));
  float crest = smoothstep(0.35, 0.8, across) * (1.0 - 0.45 * aft);
  float wave = max(crest, 0.42 + 0.7 * (1.0 - smoothstep(0.0, 0.3, aft))) * (1.0 - smoothstep(0.8, 1.05, across));
  float foam = max(fringe, wave * smoothstep(0.0, 0.7, _Way)) * (1.0 - smoothstep(0.7, 1.0, aft));
  foam *= 1.0 - smoothstep(0.85, 1.0, vShare.x);

  float white = lace(texture(_MainTex, vWater), foam);
  fragColor = vec4(vColor.rgb * mix(vec3(0.45, 0.85, 0.95), vec3(1.0), white), vColor.a * max(0.92 * white, 0.3 * foam));
}
#endif
