// The edge of a field of fire. Its tint is a dim grey, which alone would be lost in the glitter of the sea.
#include "surface.glsl"

#ifdef VERTEX
uniform vec4 _TintColor;

const vec3 kGlow = vec3(5.0, 4.0, 2.0);

void main() {
  emitVertex(toWorld(aPosition));
  vColor = vec4(_TintColor.rgb * kGlow, sqrt(_TintColor.a));
}
#else
void main() { fragColor = vColor * texture(_MainTex, vUv); }
#endif
