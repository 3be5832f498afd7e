// Land, coloured by height and slope: sand, meadow, forest and rock, with surf where it meets the sea.
// CLOSE is for land that one walks on: a finer pattern, and sand that the wind has rippled.
#include "surface.glsl"
#include "lighting.glsl"
#include "shadows.glsl"

VARYING vec3 vLight;
VARYING vec4 vSun; // the place in the shadow map, and how squarely the sun strikes
#ifdef CLOSE
VARYING vec3 vMovingPlace;
#else
VARYING float vCloudGap;
#endif
VARYING vec4 vHaze;

#ifdef VERTEX
uniform vec4 _PatternOrigin; // for land that is rebuilt around a moving origin
#ifdef CLOSE
const float fineness = 5.0;
#else
const float fineness = 1.0;
#endif

void main() {
  emitVertex(toWorld(aPosition));
  // Measured from the land's own origin, so that the pattern stays put when the world is shifted.
  vUv = ((mat3(_Model) * aPosition).xz + _PatternOrigin.xy) * fineness;
  vNormal = normalize(vNormal);
  // Gentle slopes are lit as if they were steeper, or the hills would look flat.
  vec3 steeper = normalize(vNormal * vec3(1.7, 1.0, 1.7));
  vLight = lightAt(vWorld, steeper);
  vSun = vec4(stillPlace(vWorld, vNormal, 0.8), sunFacing(steeper));
#ifdef CLOSE
  vSun.xyz = stillPlace(vWorld, vNormal, 0.15);
  vMovingPlace = movingPlace(vWorld, vNormal, 0.0);
#else
  vCloudGap = cloudGap(vWorld);
#endif
  vHaze = hazeAt(vWorld);
}
#else
uniform sampler2D _Canopy;
uniform vec4 _Sand, _Meadow, _Forest, _Rock;
uniform float _Bare; // how much sooner a slope turns to rock

void main() {
  vec4 broad = texture(_MainTex, vUv / 420.0);
  vec4 fine = texture(_MainTex, vUv / 70.0);
  vec4 grit = texture(_MainTex, vUv / 11.0, -1.0);
  vec4 crown = texture(_Canopy, vUv / 115.0 + (fine.ga - 0.5) * 0.03);
  float sunward = dot(1.0 - 2.0 * crown.rg, _SunDir.xz);

  float height = vWorld.y;
  float ragged = broad.g + fine.g - 1.0;
  float steep = 1.0 - vNormal.y;

  vec3 sand = _Sand.rgb * (0.94 + 0.12 * fine.g) * mix(0.8, 1.0, smoothstep(0.25, 0.7, abs(height)));
#ifdef CLOSE
  float ripple = sin(dot(vUv, vec2(0.9, 0.55)) + 16.0 * broad.b + 5.0 * fine.r);
  sand *= 0.83 + 0.12 * broad.r + 0.035 * ripple * smoothstep(0.3, 0.6, broad.a) + 0.1 * grit.g;
  ragged = 0.5 * (broad.r - 0.5) + 0.22 * ragged;
  grit = 0.5 * grit + 0.25; // from so near it would look like dirt
#else
  sand *= 0.79 + 0.24 * grit.g + 0.18 * grit.r;
  ragged += 0.7 * (grit.r - 0.5);
#endif
  vec3 meadow = mix(_Meadow.rgb, _Sand.rgb * 0.8, 0.45 * smoothstep(0.45, 0.8, broad.r)) * (0.28 + 0.36 * fine.g + 0.6 * grit.r + 0.5 * grit.g);
  vec3 forest = mix(_Forest.rgb, _Meadow.rgb, crown.b * crown.b * broad.b) * (0.22 + 0.6 * crown.a + 0.45 * fine.g + 0.42 * sunward + 0.4 * grit.g);
  // Stands of different trees: some yellow-green, some blue-green.
  forest *= mix(vec3(0.72, 0.9, 1.05), vec3(1.3, 1.08, 0.85), smoothstep(0.3, 0.7, 0.6 * broad.g + 0.4 * crown.b));
  vec3 rock = _Rock.rgb * (0.5 + 0.5 * fine.b + 0.3 * fract(height * 0.21 + 2.5 * fine.r));

  float wooded = min(height, 34.0) / 34.0 + 0.9 * (0.5 - broad.r) + 0.3 * ragged + 0.35 * crown.a - 0.25;
  vec3 albedo = mix(meadow, forest, smoothstep(0.24, 0.3, min(wooded, height * 0.03 - 0.05 + 0.1 * crown.a)));
  albedo = mix(albedo, rock, smoothstep(0.24, 0.3, steep + _Bare + 0.16 * ragged + 0.1 * (broad.b - 0.6)));
  albedo = mix(sand, albedo, smoothstep(2.2, 3.6, height + 2.4 * ragged));
#ifdef CLOSE
  float sun = sunshine(_MovingShadows, vMovingPlace);
#else
  float sun = vCloudGap;
#endif
  vec3 light = vLight - sunLost(vSun.w, sun * sunshine(_StillShadows, vSun.xyz));
  vec3 color = submerge(moonlit(albedo * light), height);

  // Breakers roll up the shelf and end in a lace of foam.
  float roller = fract(height * 1.3 - _Time * 0.11 + broad.g * 2.0);
  float surf = smoothstep(0.72, 1.0, roller) * smoothstep(-1.5, -0.2, height) + smoothstep(-0.35, 0.0, height);
  float lace = 0.6 * (fine.g - 0.5) + 1.1 * (grit.g - 0.5);
  float foam = smoothstep(0.28, 0.56, 0.5 * min(surf, 1.0) + lace * min(surf, 1.0));
  foam *= 1.0 - smoothstep(0.1, 0.2, height + 0.1 * sin(_Time * 0.7 + 9.0 * broad.r) + 0.4 * (fine.r - 0.5));
  color = mix(color, vLight, 0.85 * foam);
  // What lies under water gets its haze from the sea above it.
  fragColor = vec4(mix(color, vHaze.rgb, vHaze.a * smoothstep(-0.8, 0.0, height)), 1.0);
}
#endif
