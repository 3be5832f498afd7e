// Plants and rocks, cut out of one picture and painted by their vertices, whose alpha is how far the wind bends them;
// see models/land/Plants.cpp. Packed as tightly as in town.glsl, for the same reason.
// PARTING is for a grove that the camera may come to stand in: the palms around it duck.
#include "surface.glsl"
#include "lighting.glsl"
#include "shadows.glsl"

VARYING vec4 vDaylit; // and the height
VARYING vec3 vShade;  // what a shadow takes away
VARYING vec3 vAir;
VARYING vec3 vSunPlace;

#ifdef VERTEX
uniform float _Latern;
uniform vec4 _Candle;
uniform float _Northern; // see Climate.h

#ifdef PARTING
uniform float _ShadowPass;

vec3 ducked(vec3 world) {
  const vec2 reach = vec2(13.0, 18.0); // metres from the camera
  vec2 root = vec2(floor(aUv2.y / 1024.0), mod(aUv2.y, 1024.0)) - 512.0;
  float stature = max(smoothstep(reach.x, reach.y, distance(root, _CameraPos.xz)), _ShadowPass);
  return aUv2.y == 0.0 ? world : vec3(mix(root, world.xz, stature), world.y * stature).xzy;
}
#endif

void main() {
  vec3 world = toWorld(aPosition);
#ifdef PARTING
  world = ducked(world);
#endif
  world.xz += 0.14 * aColor.a * sin(vec2(1.3, 1.0) * _Time + 0.3 * world.zx);
  emitVertex(world);
  // Some things grow only in the south (1), and some only in the north (2).
  if (aUv2.x == 2.0 - _Northern) gl_Position = vec4(0.0);
  vec3 normal = normalize(vNormal);
  vec4 haze = hazeAt(world);
  float clear = world.y < 0.0 ? 1.0 : 1.0 - haze.a;
  // The picture is painted in half tones.
  vec3 paint = 1.5 * clear * vColor.rgb;
  float lamplit = 0.25 * _Latern * (1.0 - 0.6 * _ColorSun.r) * smoothstep(1.0, 6.0, world.y) * exp(-0.09 * max(world.y - 7.0, 0.0));
  float facing = sunFacing(normal);
  vDaylit = vec4(moonlit(paint * (ambientLight(normal) + _ColorSun.rgb * facing)), world.y);
  vDaylit.rgb += lamplit * paint * _Candle.rgb * vec3(1.0, 0.85, 0.6);
  vShade = moonlit(0.9 * paint * sunLost(facing, 0.0));
  vAir = haze.rgb * (1.0 - clear);
  vSunPlace = stillPlace(world, normal, 0.5);
}
#else
uniform float _ShadowPass;

void main() {
  vec4 picture = texture(_MainTex, vUv, -0.8);
  // The shadow map is too coarse for single leaves.
  if (picture.a < 0.5 - 0.3 * _ShadowPass) discard;
  vec3 light = vDaylit.rgb - vShade * (1.0 - sunshine(_StillShadows, vSunPlace));
  fragColor = vec4(submerge(light * picture.rgb + vAir, vDaylit.w), 1.0);
}
#endif
