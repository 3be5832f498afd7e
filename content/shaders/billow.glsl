// A rolling cloud whose lobes catch the sun, whichever way the sprite is turned. As it fades it frays
// from the edge inwards, and it thins out where it meets the sea.
// FIRE makes it a fireball, which cools from white through orange to soot as the red of its colour falls.
#pragma batch
#include "surface.glsl"
#include "lighting.glsl"

VARYING vec3 vSun; // towards the light on the screen, and how far the light is behind the eye

#ifdef VERTEX
void main() {
  emitVertex(toWorld(aPosition));
  vColor.a *= 1.0 - hazeAt(vWorld).a;
  vec3 right = normalize(vec3(_ViewProjection[0].x, _ViewProjection[1].x, _ViewProjection[2].x));
  vec3 up = normalize(vec3(_ViewProjection[0].y, _ViewProjection[1].y, _ViewProjection[2].y));
  vSun = vec3(normalize(vec2(-dot(right, _SunDir.xyz), 0.5 - dot(up, _SunDir.xyz))),
              dot(normalize(vWorld - _CameraPos), _SunDir.xyz));
}
#else
void main() {
  vec4 cloud = texture(_MainTex, vUv);
  vec2 toSun = normalize(dFdx(vUv) * vSun.x + dFdy(vUv) * vSun.y);
  float facing = dot(1.9 * (cloud.rg - 0.5) + 0.9 * (vUv - 0.5), toSun);
  float thickness = cloud.a - 0.3 * (1.0 - vColor.a);
#ifdef FIRE
  float heat = vColor.r * (0.5 + 0.9 * cloud.a - 0.9 * facing);
  vec3 color = vec3(0.13, 0.1, 0.09) + smoothstep(vec3(0.15, 0.15, 0.5), vec3(0.7, 1.2, 1.7), vec3(heat));
#else
  float sunlit = smoothstep(-0.65, 0.65, facing + 0.2 * vSun.z + 0.1);
  vec3 shade = _ColorAmbient.rgb + 0.12 * _ColorSky.rgb + 0.14 * _ColorSun.rgb;
  vec3 color = vColor.rgb * mix(0.88 * shade, min(shade + 0.55 * _ColorSun.rgb, 1.06), sunlit);
#endif
  fragColor = vec4(color, vColor.a * smoothstep(0.0, 0.55, thickness) * smoothstep(-0.2, 1.4, vWorld.y));
}
#endif
