// Solid things in the light of the scene: vertex colour x _Color x _MainTex.
// GLOSSY adds the sun's highlight.
#pragma batch
#include "surface.glsl"
#include "lighting.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
uniform vec4 _Emission;
uniform float _Gloss;
uniform float _GlossPower;

void main() {
  vec4 albedo = vColor * texture(_MainTex, vUv);
  vec3 normal = facingNormal();
  vec3 color = albedo.rgb * (lightAt(vWorld, normal) + _Emission.rgb);
#ifdef GLOSSY
  color += _Gloss * sunGlint(vWorld, normal, _GlossPower) * (0.5 + 0.5 * albedo.rgb);
#endif
  fragColor = vec4(applyHaze(submerge(color, vWorld.y), vWorld), albedo.a);
}
#endif
