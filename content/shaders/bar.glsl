// A gauge. By default it fills from the left to _progress (0..1 of the quad).
// BY_TEXTURE fills up to the texture coordinate _ProgressPos instead. The rest is drawn in _ColorEmpty.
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
#ifdef BY_TEXTURE
  return vUv.x - _ProgressPos;
#else
  return vPlace.x - _progress;
#endif
}

void main() {
  fragColor = texture(_MainTex, vUv) * (distancePastEnd() <= 0.0 ? vColor : _ColorEmpty);
}
#endif
