// A sail emblem on a screen: white in the texture takes _ColorS1, black _ColorS2.
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
uniform vec4 _ColorS1, _ColorS2;

void main() {
  vec4 emblem = texture(_MainTex, vUv);
  fragColor = vColor * vec4(mix(_ColorS2.rgb, _ColorS1.rgb, emblem.r), emblem.a);
}
#endif
