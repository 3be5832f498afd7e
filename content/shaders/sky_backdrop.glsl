// The painted sky, behind everything else.
#include "surface.glsl"
#include "lighting.glsl"
#include "sky.glsl"

#ifdef VERTEX
void main() {
  vNormal = aPosition;
  vColor.rgb = 1.0 + flash(aPosition);
  gl_Position = (_ViewProjection * vec4(aPosition, 0.0)).xyww;
  gl_Position.z *= 0.999999;
}
#else
uniform samplerCube _Cube;

void main() { fragColor = vec4(texture(_Cube, vNormal).rgb * vColor.rgb, 1.0); }
#endif
