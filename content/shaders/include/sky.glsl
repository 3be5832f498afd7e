// The cloudless sky, and the flash of lightning. Include lighting.glsl first.

uniform vec4 _ColorSkySun;
uniform vec4 _ColorClouds;
uniform vec4 _Flash; // where the bolt stands, and in w how bright it is

vec3 clearSky(vec3 direction) {
  float height = max(direction.y, 0.0);
  float sunward = max(dot(direction, -_SunDir.xyz), 0.0);
  vec3 sky = mix(_ColorSky.rgb, _ColorSkySun.rgb, sunward * sunward * sunward) * (1.04 - 0.4 * height);
  return mix(sky, hazeColor(direction), exp(-8.5 * height));
}

// The side of a cloud that the sun does not reach.
vec3 cloudShade() { return mix(_ColorSky.rgb, _ColorFog.rgb, 0.4) * 0.56 + 0.27 * _ColorClouds.rgb; }

vec3 flash(vec3 direction) {
  float towards = max(dot(direction, normalize(_Flash.xyz - _CameraPos + vec3(0.0, 90.0, 0.0))), 0.0);
  towards *= towards * towards;
  return vec3(0.75, 0.8, 1.0) * (_Flash.w * (0.3 + 0.9 * towards * towards * towards));
}

// Puts a vertex no farther than the camera can see, so that sea and sky meet whatever its far plane.
vec4 withinSight(vec4 clip) { return vec4(clip.xy, min(clip.z, 0.999995 * clip.w), clip.w); }
