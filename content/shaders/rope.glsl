// Cordage, which is mostly thinner than a pixel: it is drawn a pixel wide and that much fainter.
// A rope's normals point from its axis to its edge. LADDER draws shrouds and ratlines on a sheet
// whose texture coordinates count the lines.
#pragma batch
#include "surface.glsl"
#include "lighting.glsl"

#ifdef VERTEX
uniform vec4 _ScreenSize;

const float leastPixels = 1.25;
const float usualWidthMetres = 0.06;

void main() {
  vec3 world = toWorld(aPosition);
  float solidity = 1.0;
#ifndef LADDER
  // The length of the projection's second row is the lens's magnification.
  float zoom = length(vec3(_ViewProjection[0].y, _ViewProjection[1].y, _ViewProjection[2].y));
  float width = max(2.0 * leastPixels * distance(world, _CameraPos) / (zoom * _ScreenSize.y), usualWidthMetres);
  world += normalize(_NormalMatrix * aNormal) * aUv.y * (width - usualWidthMetres);
  solidity = usualWidthMetres / width;
#endif
  emitVertex(world);
  vec4 haze = hazeAt(world);
  vColor = vec4(mix(vColor.rgb * lightAt(world, vec3(0.0, 1.0, 0.0)), haze.rgb, haze.a), vColor.a * solidity);
}
#else
void main() {
  fragColor = vColor;
#ifdef LADDER
  vec2 blur = fwidth(vUv) + 1e-4;
  vec2 halfWidth = clamp(vec2(0.06 / (1.05 - vColor.a), 0.04), 0.0, 0.4);
  vec2 toLine = 0.5 - abs(fract(vUv) - 0.5);
  vec2 cover = clamp((halfWidth - toLine) / blur + 0.5, vec2(0.0), min(2.0 * halfWidth / blur, 1.0));
  cover = mix(cover, 2.0 * halfWidth, smoothstep(0.3, 0.7, blur));
  fragColor.a = 0.95 * (cover.x + cover.y - cover.x * cover.y);
#endif
}
#endif
