// An engraved, hand-coloured sea chart, drawn from the distances to the shore so that it is crisp at any zoom.
#include "surface.glsl"

VARYING vec2 vPaperUv;

#ifdef VERTEX
uniform vec4 _MainTex2_ST;

void main() {
  emitVertex(toWorld(aPosition));
  vPaperUv = aUv * _MainTex2_ST.xy + _MainTex2_ST.zw;
}
#else
uniform sampler2D _MainTex2;
uniform vec4 _Paper, _Sea, _Shallows, _Shore, _Ink, _Rhumb;

const float kTexels = 4096.0;
// The compass roses stand on a square lattice; chart/Sheet.xml places them on it.
const vec2 kRose = vec2(0.54941, 0.46372);
const float kRosesAcross = 10.2460;

// 1 on a line, from the distance to its middle and half its width, in pixels.
float stroke(float pixels, float halfWidth) { return clamp(halfWidth + 0.5 - pixels, 0.0, 1.0); }

// The strongest of four families of parallel lines, each at the whole numbers of one coordinate.
float lines(vec4 coordinates, vec4 perPixel, float halfWidth) {
  vec4 pixels = abs(fract(coordinates + 0.5) - 0.5) / perPixel;
  return stroke(min(min(pixels.x, pixels.y), min(pixels.z, pixels.w)), halfWidth);
}

void main() {
  vec2 coast = texture(_MainTex, vUv).rg - 0.5;
  vec2 paper = texture(_MainTex2, vPaperUv).rg - 0.5;
  float pixel = dFdx(vUv.x) * kTexels;
  // All in texels.
  float inland = mix(coast.g * 16.0, coast.r * 64.0, step(0.4, abs(coast.g)));
  float offshore = max(-inland, 0.0);

  float shallows = 1.0 - smoothstep(0.0, 30.0, offshore);
  vec3 sea = mix(_Sea.rgb, _Shallows.rgb, shallows * shallows * (0.8 + paper.r));
  // The engraver's water lines follow the coast, ever wider apart and fainter.
  float root = sqrt(offshore + 0.3);
  float waterLine = abs(fract(root * 1.25) - 0.5) * root * 1.6 / pixel;
  sea = mix(sea, _Ink.rgb, stroke(waterLine, 0.35) * 0.42 * (1.0 - smoothstep(1.0, 17.0, offshore)) * min(0.6 / pixel, 1.0));

  float shore = 1.0 - smoothstep(0.0, 22.0, inland);
  vec3 land = mix(_Paper.rgb, _Shore.rgb, shore * shore * (0.8 + paper.r) + 0.16);
  float hatch = abs(fract((vUv.y - vUv.x * 0.3) * kTexels * 0.7) - 0.5) / (0.7 * pixel);
  land = mix(land, _Ink.rgb, stroke(hatch, 0.3) * 0.4 * clamp(1.0 - inland * 0.22 + paper.g, 0.0, 1.0) * shore * min(0.4 / pixel, 1.0));

  float onLand = clamp(inland / pixel + 0.5, 0.0, 1.0);
  vec3 color = mix(sea, land, onLand);

  vec2 p = (vUv - kRose) * kRosesAcross;
  float perPixel = pixel / kTexels * kRosesAcross;
  float winds = lines(vec4(p, p.x + p.y, p.x - p.y), perPixel * vec4(1.0, 1.0, 1.41, 1.41), 0.45);
  float halfWinds = lines(vec4(p + 2.0 * p.yx, p - 2.0 * p.yx), vec4(perPixel * 2.24), 0.3);
  float rhumbInk = (1.0 - 0.8 * onLand) * (0.36 + 0.3 * paper.g);
  color = mix(mix(color, _Rhumb.rgb, halfWinds * rhumbInk), _Ink.rgb, winds * rhumbInk);

  color = mix(color, _Ink.rgb, stroke(abs(inland) / pixel, 0.45 + 0.12 / pixel) * 0.9);
  fragColor = vec4(color * (1.0 + paper.r * vec3(0.14, 0.2, 0.3) + paper.g * 0.07), 1.0);
}
#endif
