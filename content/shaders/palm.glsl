// Trees as pictures. With WIDEN each comes as a sliver that is opened towards the camera: the vertex colour's red is
// its width, and alpha is 1 on the right, 0 on the left and a half on the shadow, which stays where it lies.
#include "surface.glsl"
#include "lighting.glsl"
#include "shadows.glsl"

VARYING vec4 vHaze;

#ifdef VERTEX
uniform vec4 _CameraRight;
uniform vec4 _PalmLight;
uniform float _Northern; // see Climate.h

void main() {
  vec3 world = toWorld(aPosition);
  vec3 leaves = vec3(1.0);
#ifdef WIDEN
  // The first two pictures are whole groves, drawn squeezed to fit their cells.
  bool grove = aUv.y < 0.49 && aUv.x < mix(0.6665, 0.5, aColor.a);
  world += _CameraRight.xyz * ((aColor.a - 0.5) * aColor.r * (grove ? 2.7 : mix(1.05, 1.25, _Northern)));
  float kind = fract(aPosition.z * 0.37);
  leaves = mix(vec3(0.66, 0.76, 0.88), vec3(1.1, 0.94, 0.85), kind * kind);
#endif
  float aloft = smoothstep(0.0, 0.1, fract(aUv.y * 2.0 - 0.001)) * step(0.001, fract(aUv.y * 2.0));
  if (min(aUv.x, aUv.y) > 0.667) aloft = 0.0; // shadows and rocks
  world.x += 0.25 * aloft * sin(_Time * 1.3 + aPosition.z);
  emitVertex(world);
  vColor.rgb = mix(lightAt(world, vec3(0.0, 1.0, 0.0)), _PalmLight.rgb, 0.3) - sunLost(0.5, cloudGap(world));
  vColor.rgb *= leaves;
  vHaze = hazeAt(world);
}
#else
uniform float _ShadowPass;

void main() {
  vec4 picture = texture(_MainTex, vUv);
  bool shadow = min(vUv.x, vUv.y) > 0.74;
#ifdef WIDEN
  if (picture.a < (shadow ? 0.02 + _ShadowPass : 0.25)) discard;
#else
  if (min(vUv.x, vUv.y) > 0.65 || picture.a < 0.25) discard;
#endif
  // Thin fronds would fade away with distance.
  float cover = shadow ? picture.a : min(picture.a * 1.6, 1.0);
  fragColor = vec4(mix(moonlit(picture.rgb * vColor.rgb), vHaze.rgb, vHaze.a), cover);
}
#endif
