// Buildings and quays. The vertex colour's alpha, in eighths, picks the surface (see Masonry.h):
// 1 to 4 are the channels of the pattern texture, and 5 is glass.
#include "surface.glsl"
#include "lighting.glsl"

VARYING vec4 vPattern;
VARYING vec3 vGlow;
VARYING vec4 vHaze;

#ifdef VERTEX
uniform float _Latern;
uniform vec4 _Candle;

void main() {
  emitVertex(toWorld(aPosition));
  float surface = floor(aColor.a * 8.0 + 0.5);
  vPattern = vec4(equal(vec4(surface), vec4(1.0, 2.0, 3.0, 4.0)));
  vGlow = _Candle.rgb * (surface == 5.0 ? _Latern : 0.0);
  vec3 normal = normalize(vNormal);
  // Pale streets throw the sun back on the walls, and after dark the lamps do.
  vec3 bounce = (0.2 * _ColorSun.rgb * max(-_SunDir.y, 0.2) + 0.16 * _Latern * _Candle.rgb) * (1.0 - abs(normal.y));
  vColor.rgb *= 0.93 * lightAt(vWorld, normal) + bounce;
  vHaze = hazeAt(vWorld);
}
#else
void main() {
  float pattern = 1.0 + 2.0 * dot(texture(_MainTex, vUv) - 0.5, vPattern);
  vec3 color = submerge(vColor.rgb * pattern + vGlow, vWorld.y);
  fragColor = vec4(mix(color, vHaze.rgb, vHaze.a * step(0.0, vWorld.y)), 1.0);
}
#endif
