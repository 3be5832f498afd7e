// Buildings and quays. The vertex colour's alpha, in eighths, picks the surface (see Masonry.h):
// 1 to 4 are the channels of the pattern texture, 5 is glass behind a lattice, 6 are slats, and 7 is beaded
// like fruit or blossoms.
// A town is all small triangles, and each costs by what it hands on: so that is packed tightly, and the haze is
// already in it.
#include "surface.glsl"
#include "lighting.glsl"
#include "shadows.glsl"

VARYING vec4 vDaylit;  // and how far along the street this is
VARYING vec4 vShade;   // what a shadow takes away, and v on the pattern
VARYING vec4 vLamps;   // what the street lamps add at their brightest, or a lit window, and the surface
VARYING vec4 vAir;     // the haze, and the height
VARYING vec4 vSunPlace; // in the shadow map, and u on the pattern

const float glass = 5.0, slats = 6.0, beads = 7.0;

#ifdef VERTEX
uniform float _Latern;
uniform vec4 _Candle;
uniform vec4 _LocalRoof, _LocalWall; // see TownColours.h

// Some houses trade their tiles and whitewash for the local kind. The ratio of red to green tells one paint from
// another, however it is shaded.
vec3 localPaint(vec3 paint, float surface) {
  float luck = fract(floor(paint.r / max(paint.g, 0.01) * 9.0) * 0.618);
  if (surface == 2.0 && luck < _LocalRoof.a) return _LocalRoof.rgb * (0.3 + paint.r * 0.9);
  return surface == 1.0 ? paint * mix(vec3(1.0), _LocalWall.rgb, _LocalWall.a) : paint;
}

void main() {
  vec3 world = toWorld(aPosition);
  emitVertex(world);
  vec3 normal = normalize(vNormal);
  vec4 haze = hazeAt(world);
  float clear = world.y < 0.0 ? 1.0 : 1.0 - haze.a;

  float surface = floor(aColor.a * 8.0 + 0.5);
  vec3 paint = localPaint(vColor.rgb, surface) * clear;
  float lamplit = _Latern * (1.0 - 0.6 * _ColorSun.r) * smoothstep(1.0, 6.0, world.y) * exp(-0.09 * max(world.y - 7.0, 0.0));
  vec3 lamps = surface == glass ? _Candle.rgb * (_Latern * clear) : paint * _Candle.rgb * vec3(1.0, 0.85, 0.6) * lamplit;
  paint *= 1.0 - 0.45 * _Latern * (1.0 - _ColorSun.r);
  float facing = sunFacing(normal);
  // Pale streets throw the sun back on the walls.
  vec3 bounce = 0.2 * _ColorSun.rgb * max(-_SunDir.y, 0.2) * (1.0 - abs(normal.y));
  vec3 light = 0.92 * (ambientLight(normal) + _ColorSun.rgb * facing) + bounce * (1.5 - 2.0 * facing);

  // A lamp stands 14 metres to the left of the middle of each piece of the quay.
  vDaylit = vec4(moonlit(paint * light), (mat3(_Model) * aPosition).x + 14.0);
  vShade = vec4(moonlit(0.9 * paint * sunLost(facing, 0.0)), vUv.y);
  vLamps = vec4(lamps, surface);
  vAir = vec4(haze.rgb * (1.0 - clear), world.y);
  vSunPlace = vec4(stillPlace(world, normal, 0.55), vUv.x);
}
#else
void main() {
  float surface = floor(vLamps.w + 0.5);
  vec4 channel = vec4(equal(vec4(surface), vec4(1.0, 2.0, 3.0, 4.0)));
  vec2 place = vec2(vSunPlace.w, vShade.w);
  float pattern = 1.0 + 2.0 * dot(texture(_MainTex, place) - 0.5, channel);
  // In metres; whatever is narrower than a pixel melts away.
  vec2 wall = 8.0 * place;
  float blur = fwidth(wall.y);
  vec2 pane = abs(fract(wall / vec2(0.29, 0.36)) - 0.5);
  float lattice = surface == glass ? smoothstep(0.4, 0.44, max(pane.x, pane.y)) * clamp(1.3 - 9.0 * blur, 0.0, 1.0) : 0.0;
  if (surface == beads) pattern = 1.3 - 2.2 * dot(pane, pane);
  if (surface == slats) pattern = 1.0 + (0.6 * fract(wall.y / 0.12) - 0.3) * clamp(1.3 - 14.0 * blur, 0.0, 1.0);
  float pool = smoothstep(0.0, 0.5, abs(fract(vDaylit.w / 30.0) - 0.5));
  vec3 daylit = vDaylit.rgb - vShade.rgb * (1.0 - sunshine(_StillShadows, vSunPlace.xyz));
  vec3 lamps = vLamps.rgb * (surface == glass ? 1.0 - 0.8 * lattice : 0.2 + 0.6 * pool * pool);
  daylit *= 1.0 + 2.2 * lattice;
  fragColor = vec4(submerge((daylit + lamps) * pattern + vAir.rgb, vAir.w), 1.0);
}
#endif
