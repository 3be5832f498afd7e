// Soft sprites that fade into the haze. _TintColor is doubled, so mid-grey leaves them as they are.
// LIT dims them with the daylight (smoke, spray); without it they glow (fire, sparks, markers).
#pragma batch
#include "surface.glsl"
#include "lighting.glsl"

#ifdef VERTEX
uniform vec4 _TintColor;

void main() {
  emitVertex(toWorld(aPosition));
  vColor *= 2.0 * _TintColor;
  vColor.a *= 1.0 - hazeAt(vWorld).a;
#ifdef LIT
  vColor.rgb *= min(_ColorAmbient.rgb + 0.6 * _ColorSun.rgb, 1.0);
#endif
}
#else
void main() { fragColor = vColor * texture(_MainTex, vUv); }
#endif
