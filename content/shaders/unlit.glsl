// Vertex colour x _Color x _MainTex and nothing else: panels, icons, markers.
#pragma batch
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
void main() { fragColor = vColor * texture(_MainTex, vUv); }
#endif
