// One puff of a heaped cloud. _MainTex is its thickness; the alpha of _Color says how nearly the sun
// is behind it. All puffs are cut level at the height _Base, where the air's moisture condenses.
#include "surface.glsl"
#include "lighting.glsl"
#include "sky.glsl"

VARYING vec2 vToSun; // in the picture

#ifdef VERTEX
void main() {
  emitVertex(toWorld(aPosition));
  vec3 light = normalize(vec3(0.0, 0.35, 0.0) - _SunDir.xyz);
  vToSun = vec2(dot(normalize(_Model[0].xyz), light), dot(normalize(_Model[1].xyz), light));
  // A puff close overhead would fill the sky with a blur, so it is put out of the picture.
  if (length(_Model[3].xz - _CameraPos.xz) < 620.0) gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
}
#else
uniform sampler2D _Noise;
uniform float _Base;

void main() {
  vec3 ray = vWorld - _CameraPos;
  vec3 direction = normalize(ray);
  float wisps = textureLod(_Noise, vUv * 1.3, 0.0).g - 0.5;
  float thickness = textureLod(_MainTex, vUv, 0.0).r;
  float sunward = 0.5 * (textureLod(_MainTex, vUv + 0.007 * vToSun, 0.0).r + textureLod(_MainTex, vUv + 0.02 * vToSun, 0.0).r);
  float rise = (ray.y - _Base) / 100.0 + 0.14 * wisps;

  float frontLit = 0.5 + 0.5 * dot(direction, _SunDir.xyz);
  float lit = smoothstep(0.0, 1.0, 0.1 + 0.32 * frontLit + 0.52 * min(rise, 1.1) + 1.25 * (thickness - sunward) + 0.1 * wisps);
  vec3 color = mix(cloudShade(), vColor.rgb, lit * (1.0 - 0.45 * vColor.a));
  color += _ColorFogSun.rgb * (0.26 * vColor.a * (1.0 - smoothstep(0.0, 0.9, thickness)) * smoothstep(0.0, 0.9, rise) * (1.0 - _Overcast));
  color = mix(color, clearSky(direction), 0.55 * smoothstep(600.0, 2500.0, length(ray)));

  float alpha = smoothstep(0.06, 0.36, thickness * (1.0 + 1.3 * wisps)) * smoothstep(-0.05, 0.14, rise);
  fragColor = vec4(color, 0.93 * alpha);
}
#endif
