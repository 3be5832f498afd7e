// Comes out bright only if the driver can do what the sea needs: read a texture for a vertex, and read a cube map.
#include "surface.glsl"

#ifdef VERTEX
void main() {
  emitVertex(toWorld(aPosition));
  vColor = textureLod(_MainTex, aUv, 0.0);
}
#else
uniform samplerCube _Cube;

void main() { fragColor = vColor * texture(_Cube, vNormal); }
#endif
