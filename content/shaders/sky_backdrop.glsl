// The painted sky, behind everything else.
#include "surface.glsl"
#include "lighting.glsl"
#include "sky.glsl"

#ifdef VERTEX
// The clouds sail slowly one way, and many minutes later back. The sky around the sun holds still.
vec3 drifted(vec3 direction) {
  float turn = 0.2 * sin(_SeaTime / 90.0) * smoothstep(0.2, 1.3, distance(direction, -_SunDir.xyz));
  return vec3(mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * direction.xz, direction.y).xzy;
}

void main() {
  vNormal = drifted(aPosition);
  vColor.rgb = 1.0 + flash(aPosition);
  gl_Position = (_ViewProjection * vec4(aPosition, 0.0)).xyww;
  gl_Position.z *= 0.999999;
}
#else
uniform samplerCube _Cube;

void main() { fragColor = vec4(texture(_Cube, vNormal).rgb * vColor.rgb, 1.0); }
#endif
