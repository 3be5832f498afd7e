// Glyphs from the distance-field atlas. aUv2.x fattens a glyph (for outlines), aUv2.y blurs it
// (for shadows); both are in units of the field, whose edge lies at 0.5.
#pragma batch
#include "surface.glsl"

VARYING vec2 vEdge;

#ifdef VERTEX
void main() {
  emitVertex(toWorld(aPosition));
  vEdge = aUv2;
}
#else
uniform sampler2D _Glyphs;
uniform float _FieldPerUv; // how much the field changes across the whole atlas

float cover(vec2 uv, float edge, float ramp) {
  return clamp((texture(_Glyphs, uv).r - edge) / ramp + 0.5, 0.0, 1.0);
}

void main() {
  vec2 dx = dFdx(vUv), dy = dFdy(vUv);
  float pixel = _FieldPerUv * sqrt(0.5 * (dot(dx, dx) + dot(dy, dy)));
  // Small print gains a little weight, or its hairlines would fade.
  // Large print keeps a slim outline.
  float edge = max(0.5 - min(vEdge.x, 0.04 + 1.5 * pixel) - 0.1 * pixel, 0.2);
  float ramp = clamp(0.6 * pixel + vEdge.y, 1e-3, 1.9 * edge);
  // Four samples across the pixel keep strokes thinner than it from flickering.
  vec2 a = 0.125 * dx + 0.3 * dy, b = 0.3 * dx - 0.125 * dy;
  float ink = cover(vUv + a, edge, ramp) + cover(vUv - a, edge, ramp) + cover(vUv + b, edge, ramp) +
              cover(vUv - b, edge, ramp);
  fragColor = vec4(vColor.rgb, vColor.a * 0.25 * ink);
}
#endif
