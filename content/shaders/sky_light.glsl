// Sun, moon, stars and cirrus: a picture that thins out in an overcast sky and at the horizon.
// CIRRUS takes the colour of the clouds.
#include "surface.glsl"
#include "lighting.glsl"
#include "sky.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
void main() {
  vec4 color = vColor * texture(_MainTex, vUv);
#ifdef CIRRUS
  color.rgb *= _ColorClouds.rgb;
#else
  color.rgb *= mix(vec3(1.0), _ColorSun.rgb / max(_ColorSun.r, _ColorSun.b), 1.0 - 0.75 * color.a);
#endif
  float veil = 1.0 - smoothstep(0.45, 0.9, _Overcast);
  fragColor = vec4(color.rgb, color.a * veil * smoothstep(-0.01, 0.03, normalize(vWorld - _CameraPos).y));
}
#endif
