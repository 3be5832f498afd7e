// Buildings and quays. The vertex colour's alpha, in eighths, picks the surface (see Masonry.h):
// 1 to 4 are the channels of the pattern texture, and 5 is glass.
#include "surface.glsl"
#include "lighting.glsl"
#include "shadows.glsl"

VARYING vec4 vPattern;
VARYING vec3 vGlow;
VARYING vec3 vSunPlace;
VARYING vec3 vShade; // what a shadow takes away
VARYING vec4 vLamps; // what the street lamps add at their brightest, and how far along the street this is
VARYING vec4 vHaze;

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
  world.xz += 0.09 * aUv2.x * sin(vec2(1.3, 0.8) * _Time + aUv2.y); // townsfolk in talk
  emitVertex(world);
  float surface = floor(aColor.a * 8.0 + 0.5);
  vColor.rgb = localPaint(vColor.rgb, surface);
  vPattern = vec4(equal(vec4(surface), vec4(1.0, 2.0, 3.0, 4.0)));
  vGlow = _Candle.rgb * (surface == 5.0 ? _Latern : 0.0);
  vec3 normal = normalize(vNormal);
  // Pale streets throw the sun back on the walls.
  vec3 bounce = 0.2 * _ColorSun.rgb * max(-_SunDir.y, 0.2) * (1.0 - abs(normal.y));
  float lamplit = _Latern * (1.0 - 0.6 * _ColorSun.r) * smoothstep(1.0, 6.0, vWorld.y) * exp(-0.09 * max(vWorld.y - 7.0, 0.0));
  vLamps = vec4(vColor.rgb * _Candle.rgb * vec3(1.0, 0.85, 0.6) * lamplit, (mat3(_Model) * aPosition).x);
  vColor.rgb *= 1.0 - 0.45 * _Latern * (1.0 - _ColorSun.r);
  vSunPlace = stillPlace(vWorld, normal, 0.55);
  vShade = 0.9 * vColor.rgb * sunLost(sunFacing(normal), 0.0);
  vColor.rgb *= 0.92 * (ambientLight(normal) + sunLight(normal)) + pointLights(vWorld, normal) + bounce * (1.5 - 2.0 * sunFacing(normal));
  vHaze = hazeAt(vWorld);
}
#else
void main() {
  float pattern = 1.0 + 2.0 * dot(texture(_MainTex, vUv) - 0.5, vPattern);
  float pool = smoothstep(0.0, 0.5, abs(fract(vLamps.w / 30.0) - 0.5));
  vec3 daylit = vColor.rgb - vShade * (1.0 - sunshine(_StillShadows, vSunPlace));
  vec3 color = submerge((moonlit(daylit) + vLamps.rgb * (0.2 + 0.6 * pool * pool)) * pattern + vGlow, vWorld.y);
  fragColor = vec4(mix(color, vHaze.rgb, vHaze.a * step(0.0, vWorld.y)), 1.0);
}
#endif
