// How much of the sun reaches a point, from 0 to 1; see engine/render/SunShadows.h. Include lighting.glsl first.
// The vertex stage finds the point's place in a map, moved `lift` metres off its surface so that this does not shade
// itself. Without a map all places are at its corner, where everything is lit.

uniform sampler2DShadow _StillShadows, _MovingShadows;
uniform vec4 _StillShadowsX, _StillShadowsY, _StillShadowsZ;
uniform vec4 _MovingShadowsX, _MovingShadowsY, _MovingShadowsZ;

vec4 lifted(vec3 world, vec3 normal, float lift) { return vec4(world + lift * (normal - _SunDir.xyz), 1.0); }

vec3 stillPlace(vec3 world, vec3 normal, float lift) {
  vec4 point = lifted(world, normal, lift);
  return vec3(dot(_StillShadowsX, point), dot(_StillShadowsY, point), dot(_StillShadowsZ, point));
}

// The closer the map looks, the less lift is needed; the usual one has 7 mm of its width to the metre.
vec3 movingPlace(vec3 world, vec3 normal, float lift) {
  vec4 point = lifted(world, normal, lift * 0.007 / max(length(_MovingShadowsX.xyz), 0.001));
  return vec3(dot(_MovingShadowsX, point), dot(_MovingShadowsY, point), dot(_MovingShadowsZ, point));
}

// Shadows fade out towards the edges of their map.
float sunshine(sampler2DShadow map, vec3 place) {
  vec3 off = abs(place - 0.5);
  return max(texture(map, place), clamp(14.0 * max(max(off.x, off.y), off.z) - 6.0, 0.0, 1.0));
}

// The light that a shadow takes from a surface. An overcast sky softens it.
vec3 sunLost(float facing, float sun) { return _ColorSun.rgb * (facing * (1.0 - sun) * (0.92 - 0.55 * _Overcast)); }

// The shadows of the clouds, which drift over land and sea alike.
float cloudGap(vec3 world) {
  vec2 place = (world.xz - _SeaOrigin.xy - vec2(3.0, 5.0) * _SeaTime) * (6.2832 / 4096.0);
  float cloud = sin(7.0 * place.x + 2.0 * sin(5.0 * place.y)) * sin(9.0 * place.y + 1.5 * sin(11.0 * place.x));
  return 1.0 - 0.48 * smoothstep(0.3, 0.75, cloud);
}
