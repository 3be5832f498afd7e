// A sail emblem on a screen, over canvas of the main colour: white in _SymTex takes _ColorS1, black _ColorS2.
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
uniform sampler2D _SymTex;
uniform vec4 _ColorS1, _ColorS2;

void main() {
  vec4 emblem = texture(_SymTex, vUv);
  fragColor = vec4(mix(vColor.rgb, mix(_ColorS2.rgb, _ColorS1.rgb, emblem.r), emblem.a), 1.0);
}
#endif
