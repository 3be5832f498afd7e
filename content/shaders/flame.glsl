// A tongue of fire on an upright sprite, torn by noise that rises through it.
#pragma batch
#include "surface.glsl"
#include "lighting.glsl"

#ifdef VERTEX
void main() {
  emitVertex(toWorld(aPosition));
  vColor.a *= 1.0 - hazeAt(vWorld).a;
}
#else
void main() {
  vec4 noise = texture(_MainTex, vec2(0.03 * (vWorld.x + vWorld.z) + 0.06 * vUv.x, 0.035 * vWorld.y - 0.4 * _Time));
  float across = 2.0 * vUv.x - 1.0 + (noise.r - 0.5) * 1.6 * vUv.y;
  float body = (1.0 - across * across) * smoothstep(0.0, 0.22, vUv.y) * (1.0 - vUv.y);
  body *= 1.0 - smoothstep(0.35, 0.5, abs(vUv.x - 0.5));
  float heat = body * (0.1 + 2.6 * noise.g) * smoothstep(-0.2, 1.2, vWorld.y) * vColor.a;
  vec3 color = smoothstep(vec3(-0.5, -0.2, 0.15), vec3(0.4, 0.95, 1.5), vec3(heat));
  // Some of the light is added to what lies behind, so that flames brighten each other.
  fragColor = vec4(color, 0.92) * smoothstep(0.1, 0.45, heat);
}
#endif
