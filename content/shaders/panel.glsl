// Like "unlit", for sliced panels. A squeezed middle would pick so coarse a mipmap that the border
// beside it smears, so the level stops at that of the border on the smallest screen.
#pragma batch
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
const float coarsestLevel = 1.4;

void main() {
  vec2 texels = fwidth(vUv) * vec2(textureSize(_MainTex, 0));
  float level = log2(max(max(texels.x, texels.y), 1.0));
  fragColor = vColor * textureLod(_MainTex, vUv, min(level, coarsestLevel));
}
#endif
