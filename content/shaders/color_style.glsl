// Grades the finished picture of the sea. Each colour runs through a parabola from its shadow value
// over its midtone to its light; then come saturation and tint. A _gain of 3 is neutral.
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
uniform float Rh, Gh, Bh, Rm, Gm, Bm, Rs, Gs, Bs;
uniform float _saturation;
uniform float _gain;
uniform vec4 _ColorS;

const float tintStrength = 0.3;

void main() {
  vec3 x = texture(_MainTex, vUv).rgb * (_gain / 3.0);
  vec3 color = vec3(Rs, Gs, Bs) * (1.0 - x) * (1.0 - 2.0 * x) + vec3(Rm, Gm, Bm) * 4.0 * x * (1.0 - x) +
               vec3(Rh, Gh, Bh) * x * (2.0 * x - 1.0);
  color = mix(vec3(dot(color, vec3(0.3, 0.59, 0.11))), color, _saturation);
  fragColor = vec4(color * mix(vec3(1.0), 2.0 * _ColorS.rgb, tintStrength), 1.0);
}
#endif
