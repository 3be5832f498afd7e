// The halo of a lamp that is lit only after dark. The quad turns to the camera, and stands clear of its own lantern.
#include "surface.glsl"
#include "lighting.glsl"

#ifdef VERTEX
uniform float _Latern;

void main() {
  vec3 lamp = _Model[3].xyz;
  vec3 toEye = normalize(_CameraPos - lamp);
  vec3 across = normalize(vec3(toEye.z, 0.0, -toEye.x));
  float size = _Latern * length(_Model[0].xyz);
  emitVertex(lamp + 4.0 * toEye + size * (aPosition.x * across + aPosition.y * cross(toEye, across)));
  vUv = 2.0 * aPosition.xy;
  vColor.a *= (1.0 - 0.6 * hazeAt(lamp).a) * (0.95 + 0.05 * sin(9.0 * _Time + lamp.y));
}
#else
void main() {
  float near = max(1.0 - length(vUv), 0.0);
  float halo = near * near * near;
  fragColor = vec4(vColor.rgb + halo * halo * halo, vColor.a * halo);
}
#endif
