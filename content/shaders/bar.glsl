// A gauge. By default it fills from the left to _progress (0..1 of the quad).
// VERTICAL fills from the bottom and RADIAL clockwise from the top; BY_TEXTURE fills up to the
// texture coordinate _ProgressPos instead. The rest is drawn in _ColorEmpty.
#include "surface.glsl"

VARYING vec2 vPlace;

#ifdef VERTEX
void main() {
  emitVertex(toWorld(aPosition));
  vPlace = aUv;
}
#else
uniform float _progress;
uniform float _ProgressPos;
uniform vec4 _ColorEmpty;

float distancePastEnd() {
#if defined(BY_TEXTURE)
  return vUv.x - _ProgressPos;
#elif defined(RADIAL)
  return atan(0.5 - vPlace.x, 0.5 - vPlace.y) / 6.2831853 + 0.5 - _progress;
#elif defined(VERTICAL)
  return vPlace.y - _progress;
#else
  return vPlace.x - _progress;
#endif
}

void main() {
  fragColor = texture(_MainTex, vUv) * (distancePastEnd() <= 0.0 ? vColor : _ColorEmpty);
}
#endif
