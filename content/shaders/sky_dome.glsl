// The sky behind the heaped clouds: its gradient, a high sheet of cloud as thick as _Overcast, and a
// far bank along the horizon. _MainTex is tiling noise.
#include "surface.glsl"
#include "lighting.glsl"
#include "sky.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
float billows(vec2 place) {
  vec2 noise = textureLod(_MainTex, place, 0.0).rg;
  return 0.8 * noise.r + 0.2 * noise.g;
}

vec3 withSheet(vec3 sky, vec3 direction, float sunward) {
  vec2 place = direction.xz / (abs(direction.y) + 0.16) * 0.11;
  float thickness = billows(place);
  float lit = clamp(0.45 + 5.5 * (thickness - billows(place - 0.012 * _SunDir.xz - 0.006 * direction.xz)), 0.0, 1.0);
  float edge = mix(0.64, 0.1, _Overcast);
  float core = smoothstep(edge, edge + 0.62, thickness);
  vec3 cloud = mix(cloudShade() * (1.1 - 0.45 * core), _ColorClouds.rgb, lit * (1.0 - core) * (0.8 + 0.2 * sunward));
  cloud += _ColorFogSun.rgb * (0.25 * pow(sunward, 12.0) * (1.0 - core));
  return mix(sky, cloud, 0.92 * smoothstep(edge, edge + 0.2, thickness) * smoothstep(0.01, 0.14, direction.y));
}

vec3 withBank(vec3 sky, vec3 direction) {
  vec2 place = vec2(atan(direction.x, direction.z) / 6.2832 * 5.0, direction.y * 1.7);
  vec4 noise = textureLod(_MainTex, place, 0.0);
  float heap = 0.62 * noise.r + 0.2 * noise.g + 0.18 * (1.0 - noise.a) - 0.36 - 3.6 * direction.y;
  vec3 cloud = mix(_ColorClouds.rgb, cloudShade(), smoothstep(0.0, 0.2, heap));
  return mix(sky, cloud, 0.5 * smoothstep(0.0, 0.025, heap) * smoothstep(0.0, 0.035, direction.y));
}

void main() {
  vec3 direction = normalize(vWorld - _CameraPos);
  float sunward = max(dot(direction, -_SunDir.xyz), 0.0);
  vec3 sky = clearSky(direction) + _ColorSun.rgb * (0.14 * pow(sunward, 50.0) * smoothstep(0.0, 0.04, direction.y));
  sky = withBank(withSheet(sky, direction, sunward), direction);
  // A little grain hides the bands that eight bits leave in so slow a gradient.
  float grain = fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584)))) - 0.5;
  fragColor = vec4(sky + grain / 255.0, 1.0);
}
#endif
