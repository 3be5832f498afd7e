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
  // Round at its foot, widest low down, and drawn out to a tip that licks from side to side.
  float halfWidth = 0.85 * pow(1.0 - vUv.y, 0.7) * sqrt(smoothstep(0.0, 0.4, vUv.y));
  float across = (2.0 * vUv.x - 1.0 + (noise.r - 0.5) * 1.3 * vUv.y) / max(halfWidth, 0.01);
  float body = 0.85 * max(1.0 - abs(across), 0.0) * (1.0 - 0.6 * vUv.y);
  float heat = body * (0.1 + 2.6 * noise.g) * smoothstep(-0.2, 1.2, vWorld.y) * vColor.a;
  vec3 color = smoothstep(vec3(-0.5, -0.2, 0.15), vec3(0.4, 0.95, 1.5), vec3(heat));
  // Some of the light is added to what lies behind, so that flames brighten each other.
  fragColor = vec4(color, 0.92) * smoothstep(0.1, 0.45, heat);
}
#endif
