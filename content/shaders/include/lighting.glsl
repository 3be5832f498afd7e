// Sun, sky, lanterns and haze, shared by sea, land and ships so that they sit in the same light.
// Include surface.glsl first. Every function works in both stages.

uniform vec4 _SunDir; // the way the light travels
uniform vec4 _ColorSun;
uniform vec4 _ColorSky;
uniform vec4 _ColorAmbient;
uniform vec4 _ColorWater;
uniform vec4 _ColorShallows;
uniform float _Murk; // 1 / the depth that the eye reaches; 0 where there is no sea
uniform vec4 _ColorFog;
uniform vec4 _ColorFogSun;
uniform float _FogStart;
uniform float _FogLength;
uniform float _FarClip;
uniform float _Overcast;
uniform float _SeaTime;
uniform vec4 _SeaOrigin; // where the shifts of the world have carried its patterns

uniform int _PointLightCount;
uniform vec4 _PointLightPos[4]; // w is 1 / range squared
uniform vec4 _PointLightColor[4];

// Surfaces that look up catch the sky; those that look down catch the water.
vec3 ambientLight(vec3 normal) {
  vec3 above = _ColorAmbient.rgb + 0.14 * _ColorSky.rgb;
  vec3 below = 0.66 * _ColorAmbient.rgb + 0.14 * _ColorWater.rgb;
  return mix(below, above, normal.y * 0.5 + 0.5);
}

// The light wraps a little past the terminator, as a painter would have it.
float sunFacing(vec3 normal) { return 0.66 * smoothstep(-0.2, 0.9, dot(normal, -_SunDir.xyz)); }

vec3 sunLight(vec3 normal) { return _ColorSun.rgb * sunFacing(normal); }

vec3 pointLights(vec3 world, vec3 normal) {
  vec3 light = vec3(0.0);
  for (int i = 0; i < _PointLightCount; ++i) {
    vec3 toLight = _PointLightPos[i].xyz - world;
    float distance2 = max(dot(toLight, toLight), 1e-4);
    float reach = max(1.0 - distance2 * _PointLightPos[i].w, 0.0);
    float facing = max(dot(normal, toLight) * inversesqrt(distance2) * 0.7 + 0.3, 0.0);
    light += _PointLightColor[i].rgb * (reach * reach * facing);
  }
  return light;
}

// All the diffuse light at a point: multiply the surface's colour by it.
vec3 lightAt(vec3 world, vec3 normal) {
  return ambientLight(normal) + sunLight(normal) + pointLights(world, normal);
}

// By moonlight the eye loses colours, the greens first.
vec3 moonlit(vec3 color) {
  float night = smoothstep(0.05, 0.2, _ColorSun.b - _ColorSun.r);
  return mix(color, dot(color, vec3(0.3, 0.5, 0.2)) * vec3(0.5, 0.72, 0.95), 0.7 * night);
}

// The sun's highlight; power runs from about 8 (oiled wood) to 128 (glass).
vec3 sunGlint(vec3 world, vec3 normal, float power) {
  vec3 halfway = normalize(normalize(_CameraPos - world) - _SunDir.xyz);
  float alignment = max(dot(normal, halfway), 0.0);
  return _ColorSun.rgb * (alignment / (power - power * alignment + alignment));
}

// The colour of the horizon in a unit direction: warmer towards the sun.
vec3 hazeColor(vec3 direction) {
  float sunward = max(dot(direction, -_SunDir.xyz), 0.0);
  return mix(_ColorFog.rgb, _ColorFogSun.rgb, sunward * sunward * sunward);
}

// How much the air veils at a range. It never quite hides the sea, which leaves the horizon as a soft line.
float veil(float range) {
  float depth = max(range - _FogStart, 0.0) / max(_FogLength, 1.0);
  return depth / (depth + 1.3);
}

// Roughly what is seen in a unit direction where nothing stands: far water, or the low sky.
vec3 emptyDistance(vec3 direction) {
  vec3 horizon = hazeColor(direction);
  if (direction.y > -1e-3) return mix(_ColorSky.rgb, horizon, exp(-8.5 * max(direction.y, 0.0)));
  vec3 water = mix(_ColorWater.rgb, mix(_ColorSky.rgb, horizon, 0.25), 0.36);
  return mix(water, horizon, veil(_CameraPos.y / -direction.y));
}

// The haze between the camera and a point: its colour, and in alpha how much of the point it hides. Land and ships
// are veiled like the sea they stand in, and melt into what lies behind them before the edge of the world.
// On all but huge triangles, work it out per vertex: mix(color, haze.rgb, haze.a).
vec4 hazeAt(vec3 world) {
  float meltedAt = min(1.1 * _FarClip + 1.0, 1900.0);
  vec3 ray = world - _CameraPos;
  float range = max(length(ray), 1e-3);
  float clear = 1.0 - veil(range);
  float melted = smoothstep(0.8 * meltedAt, meltedAt, range);
  float hidden = 1.0 - clear * (1.0 - melted);
  // Far land turns blue and stays darker than the sky behind it.
  vec3 air = 0.88 * mix(hazeColor(ray / range), _ColorSky.rgb, 0.5 - 0.2 * veil(range));
  return vec4(mix(air, emptyDistance(ray / range), melted / max(hidden, 1e-3)), hidden);
}

vec3 applyHaze(vec3 color, vec3 world) {
  vec4 haze = hazeAt(world);
  return mix(color, haze.rgb, haze.a);
}

// What lies under water turns from its own colour through turquoise to the colour of the deep.
vec3 submerge(vec3 color, float height) {
  float depth = clamp(-height * _Murk, 0.0, 1.0);
  vec3 shallow = _ColorShallows.rgb * (0.5 + 0.75 * color.g);
  return mix(mix(color, shallow, 0.9 * smoothstep(0.0, 0.22, depth)), _ColorWater.rgb, smoothstep(0.4, 1.0, depth));
}

// The same for a keel or a sinking ship, which has no sand to brighten the water around it.
vec3 drown(vec3 color, float height) {
  float depth = clamp((-0.15 - height) * _Murk, 0.0, 1.0);
  return mix(color, _ColorWater.rgb * (0.6 + 0.4 * depth), min(depth * 16.0, min(0.72 + 0.6 * depth, 1.0)));
}
