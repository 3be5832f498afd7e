// The sun or the moon in the ripples, on a fan that opens towards it. _power narrows the path and _wave scatters it.
#include "surface.glsl"
#include "lighting.glsl"
#include "mirror.glsl"
#include "sky.glsl"
#include "water.glsl"

#ifdef VERTEX
void main() {
  emitVertex(toWorld(aPosition));
  emitRipples(vWorld);
  emitMirror(vWorld);
  gl_Position = withinSight(gl_Position);
}
#else
uniform float _power;
uniform float _wave;

void main() {
  vec3 halfway = normalize(_CameraPos - vWorld) - _SunDir.xyz;
  vec2 wanted = -halfway.xz / halfway.y;
  vec2 miss = _wave * (0.34 * middleRipples().xy + 0.6 * fineRipples().xy) - wanted;
  float spark = max(1.0 - dot(miss, miss) * _power * 0.5, 0.0);
  float sheen = 1.0 / (1.0 + dot(wanted, wanted) * _power * 0.12);
  // Where the ripples are too small to see, their sparks run together.
  float range2 = dot(vWorld - _CameraPos, vWorld - _CameraPos);
  float near = 1.0 / (1.0 + range2 * 4e-6);
  // Close by they would swell into blots.
  spark *= mix(0.55 * spark, 1.0, smoothstep(2000.0, 16000.0, range2));
  float light = spark * spark * mix(0.3, 0.95, near) + 0.2 * sheen * sheen;
  // Where the water mirrors a hill or a sail, it cannot see the sun.
  light *= 1.0 - 0.9 * mirrorImage(0.03 * miss).a;
  fragColor = vec4(_ColorSun.rgb, light * (1.0 - smoothstep(0.55, 1.0, vUv.y)) * (1.0 - 0.9 * _Overcast));
}
#endif
