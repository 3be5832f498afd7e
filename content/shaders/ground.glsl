// Land, coloured by height and slope: sand, meadow, forest and rock, with surf where it meets the sea.
// CLOSE is for land that one walks on: blades of grass, and sand that the wind has rippled, with what lies about on it.
#include "surface.glsl"
#include "lighting.glsl"
#include "shadows.glsl"
#include "lace.glsl"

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
uniform sampler2D _Canopy, _Litter;
uniform vec4 _Sand, _Meadow, _Forest, _Rock;
uniform float _Bare; // how much sooner a slope turns to rock, and woods to meadow
uniform float _Northern; // see Climate.h
uniform float _LitterMetres; // that the picture covers

void main() {
  vec4 broad = texture(_MainTex, vUv / 420.0);
  vec4 fine = texture(_MainTex, vUv / 70.0);

  float height = vWorld.y;
  float ragged = broad.g + fine.g - 1.0;
  float steep = 1.0 - vNormal.y;

  vec3 sand = _Sand.rgb * (0.94 + 0.12 * fine.g) * mix(0.8, 1.0, smoothstep(0.25, 0.7, abs(height)));
#ifdef CLOSE
  vec4 litter = texture(_Litter, vUv / 32.0, -0.8);
  float ripple = sin(dot(vUv, vec2(0.9, 0.55)) + 16.0 * broad.b + 5.0 * fine.r);
  sand *= 0.88 + 0.12 * broad.r + 0.035 * ripple * smoothstep(0.3, 0.6, broad.a);
  sand *= (0.35 + 1.3 * litter.r) * (0.72 + 0.34 * litter.a);
  ragged = 0.5 * (broad.r - 0.5) + 0.22 * ragged;
  vec3 green = mix(_Meadow.rgb, _Forest.rgb, smoothstep(0.45, 0.75, broad.g)) * (0.42 + 0.95 * litter.g);
  green = mix(green, green.g * vec3(1.35, 1.2, 0.62), 0.75 * litter.b * smoothstep(0.35, 0.6, broad.r));
#else
  vec4 litter = texture(_Litter, vUv / _LitterMetres, -1.0);
  vec4 crown = texture(_Canopy, vUv / 115.0 + (fine.ga - 0.5) * 0.03);
  float sunward = dot(1.0 - 2.0 * crown.rg, _SunDir.xz);
  sand *= (0.42 + 0.16 * litter.b + 1.0 * litter.r) * (0.72 + 0.34 * litter.a);
  ragged += 0.5 * (litter.b - 0.5);
  vec3 meadow = mix(_Meadow.rgb, _Sand.rgb * 0.8, 0.4 * smoothstep(0.45, 0.8, broad.r)) * (0.16 + 0.36 * fine.g + 0.4 * broad.a + 0.95 * litter.g);
  meadow *= mix(vec3(0.8, 0.94, 0.76), vec3(1.04, 1.0, 0.95), smoothstep(0.25, 0.7, fine.b));
  vec3 forest = mix(_Forest.rgb, _Meadow.rgb, crown.b * crown.b * broad.b) * (0.22 + 0.6 * crown.a + 0.45 * fine.g + 0.42 * sunward + 0.4 * litter.g);
  // Stands of different trees: some yellow-green, some blue-green.
  forest *= mix(vec3(0.72, 0.9, 1.05), vec3(1.3, 1.08, 0.85), smoothstep(0.3, 0.7, 0.6 * broad.g + 0.4 * crown.b));
  forest *= mix(vec3(1.0), vec3(1.12, 0.86, 0.95), _Northern);
  float wooded = min(height, 34.0) / 34.0 + 0.9 * (0.5 - broad.r) + 0.3 * ragged + 0.35 * crown.a - 0.25;
  vec3 green = mix(meadow, forest, smoothstep(0.24, 0.3, min(wooded, height * 0.03 - 0.05 + 0.1 * crown.a) - 3.0 * _Bare));
#endif
  // Rock stands out in ledges, grown over with lichen, and soil fills what lies between them.
  float relief = 2.0 * litter.a - 1.0;
#ifndef CLOSE
  // From afar the picture would repeat like a weave, and only the large forms of a cliff are left.
  vec2 pixel = fwidth(vUv);
  float cliff = 0.12 + 0.62 * smoothstep(0.3, 0.75, 0.7 * fine.b + 0.3 * broad.b);
  relief = mix(relief, cliff, 0.7 * smoothstep(0.3, 1.2, max(pixel.x, pixel.y)));
#endif
  vec3 rock = _Rock.rgb * (0.08 + 1.3 * relief) * (0.6 + 0.45 * fine.b + 0.35 * broad.g);
  rock = mix(rock, rock.g * vec3(0.95, 1.0, 0.65), 0.8 * smoothstep(0.55, 0.75, litter.b));
  float bare = steep + _Bare + 0.16 * ragged + 0.1 * (broad.b - 0.6) + 0.1 * (relief - 0.5);
  vec3 albedo = mix(green, rock, smoothstep(0.24, 0.3, bare));
  // The green ends in single tufts, which shade the sand at their feet.
  float grown = height + 2.4 * ragged - 2.9;
  sand *= 1.0 - 0.3 * smoothstep(-0.4, 0.3, grown);
  grown += litter.g - 0.4;
  albedo = mix(sand, albedo, smoothstep(-0.05, 0.1, grown));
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
  float foam = lace(vec4(fine.r, litter.b, 0.0, fine.a), 0.8 * min(surf, 1.0));
  foam *= 1.0 - smoothstep(0.1, 0.2, height + 0.1 * sin(_Time * 0.7 + 9.0 * broad.r) + 0.4 * (fine.r - 0.5));
  color = mix(color, vLight, 0.85 * foam);
  // What lies under water gets its haze from the sea above it.
  fragColor = vec4(mix(color, vHaze.rgb, vHaze.a * smoothstep(-0.8, 0.0, height)), 1.0);
}
#endif
