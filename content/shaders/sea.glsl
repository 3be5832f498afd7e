// The surface of the sea, laid over the bottom plane and whatever shows above that.
// The object's height scales the swell and its width the swell's length. The swell only dips below
// the level of calm water, so that wakes and marks can lie flat on top.
// RICH mirrors clouds, ships and land, and adds shadows, whitecaps and the glitter of sun or moon.
// BASIC does without the cube map and vertex textures.
#include "surface.glsl"
#include "lighting.glsl"
#include "mirror.glsl"
#include "shadows.glsl"
#include "sky.glsl"
#include "water.glsl"

VARYING vec3 vSwell; // its slope, and its height from -1 to 1
VARYING vec4 vHaze;
VARYING vec4 vSun; // the place in the map of moving shadows, and what the clouds let through

#ifdef VERTEX
uniform sampler2D _Sets;

const float calmMetres = 0.15; // below the shadows of the ships
const float troughMetres = 0.45;

vec3 swell(vec2 place, vec2 crests, float beat) {
  float phase = 6.2832 * dot(place, crests) - beat * _SeaTime;
  return vec3(cos(phase) * normalize(crests), sin(phase));
}

void main() {
  vec3 world = toWorld(aPosition);
  vec2 place = onPattern(world);
  vec2 stretched = place * (_Model[0].x > 3.0 ? 0.5 : 1.0);
  vSwell = 0.5 * swell(stretched, vec2(36.0, 76.0), 1.1) + 0.3 * swell(stretched, vec2(104.0, 58.0), 1.35) +
           0.2 * swell(stretched, vec2(-44.0, 130.0), 1.5);
#ifndef BASIC
  vSwell *= 1.0 - 0.5 * textureLod(_Sets, place * 6.0, 0.0).r;
#endif
  vSwell *= aUv.x;
  world.y = 0.5 * troughMetres * _Model[1].y * (vSwell.z - aUv.x) - calmMetres;
  emitVertex(world);
  emitRipples(world);
  gl_Position = withinSight(gl_Position);

  emitMirror(world);
  vSun = vec4(movingPlace(world, vec3(0.0), 0.0), cloudGap(world));

  vec3 ray = world - _CameraPos;
  float range = length(ray);
  vHaze = vec4(hazeColor(ray / range) * (1.0 + flash(ray / range)), veil(range));
}
#else
uniform samplerCube _Cube;

#ifdef RICH
uniform vec4 _Glitter; // how narrow its path is (0 for none), how far ripples scatter it, and where it leads

float glitter(vec3 toEye, float range, vec2 scatter, float mirrored) {
  vec3 halfway = toEye - _SunDir.xyz;
  vec2 wanted = -halfway.xz / halfway.y;
  vec2 miss = _Glitter.y * scatter - wanted;
  float spark = max(1.0 - dot(miss, miss) * _Glitter.x * 0.5, 0.0);
  float sheen = 1.0 / (1.0 + dot(wanted, wanted) * _Glitter.x * 0.12);
  // Where the ripples are too small to see, their sparks run together.
  float range2 = range * range;
  float near = 1.0 / (1.0 + range2 * 4e-6);
  // Close by they would swell into blots.
  spark *= mix(0.3 * spark, 1.0, smoothstep(2000.0, 20000.0, range2));
  float light = spark * spark * mix(0.3, 0.7, near) + 0.25 * sheen * sheen;
  // Where the water mirrors a hill or a sail, it cannot see the sun.
  light *= (1.0 - 0.9 * mirrored) * (1.0 - 0.9 * _Overcast) * min(_Glitter.x, 1.0);
  return light * smoothstep(0.79, 0.93, -dot(normalize(toEye.xz), _Glitter.zw));
}
#endif

const float clarity = 0.8;

vec3 mirroredSky(vec3 direction) {
#if defined(RICH) && !defined(BASIC)
  return textureLod(_Cube, direction, 0.0).rgb; // ripples scatter it anyway
#else
  return mix(clearSky(direction), cloudShade(), 0.7 * _Overcast);
#endif
}

void main() {
  vec3 toEye = _CameraPos - vWorld;
  float range = length(toEye);
  toEye /= range;

  vec4 broad = broadRipples(), middle = middleRipples(), fine = fineRipples();
  vec2 slope = broad.xy * (0.2 + 0.25 * _Gale) + middle.xy * (0.26 + 0.1 * broad.z) + vSwell.xy * (0.04 + 0.14 * _Gale);
  slope += 0.27 * fine.xy;
  float crest = mix(0.6, 0.9, _Gale) * broad.z + 0.55 * middle.z + (0.12 + 0.2 * _Gale) * vSwell.z;
  float facing = -dot(slope, toEye.xz);

  // Far off, only the faces that lean towards the eye are seen, so the sea never becomes a plain mirror.
  float incidence = clamp(toEye.y + facing + 0.13, 0.0, 1.0);
  float glance = 1.0 - incidence;
  // Under a low sun little light comes up from the deep, and the sky has the water to itself.
  float mirror = 0.04 + 0.7 * glance * glance * glance * mix(1.0, glance, smoothstep(0.05, 0.3, -_SunDir.y));
  vec2 bearing = -toEye.xz - 0.7 * slope;
  vec3 sky = mirroredSky(normalize(vec3(bearing.x, max(toEye.y + 1.5 * facing + 0.05 + min(-0.5 * _SunDir.y, 0.12), 0.03), bearing.y)));
  sky *= 1.0 + _Flash.w * 0.8;

  // Sunlight comes through the thin water of a crest.
  float sunlit = 1.0 + 1.1 * dot(slope, _SunDir.xz) - 1.05 * facing + 0.16 * crest;
  vec3 glow = _ColorShallows.rgb * (0.15 * smoothstep(-0.15, 0.9, crest));
#ifdef RICH
  float sun = vSun.w * sunshine(_MovingShadows, vSun.xyz + vec3(0.02 * slope, 0.0));
  float shade = (1.0 - sun) * (1.0 - 0.7 * _Overcast);
  sunlit *= 1.05 - 0.3 * shade;
  glow *= 1.0 - 0.7 * shade;
#endif
  float body = (1.0 - mirror) * sunlit;
  float through = min(body * clarity, 1.0) * (1.0 - smoothstep(700.0, 1000.0, range));
  vec4 color = vec4(sky * mirror + glow + _ColorWater.rgb * (body - through), 1.0 - through);

#ifdef RICH
  // Ripples tear an image sideways a little, and up and down much more. A painter would show more of it than water does.
  vec2 tear = vec2(0.5 * dot(slope, vec2(toEye.z, -toEye.x)), 1.6 * facing) * (0.012 + 7.0 / (range + 45.0));
  vec4 mirrored = mirrorImage(tear);
  vec4 image = mirrored * clamp(0.32 + 1.3 * mirror - 0.9 * facing, 0.0, 0.8) * (1.0 - 0.5 * _Gale);
  // From afar it would only darken the shallows.
  image *= 1.0 - smoothstep(60.0, 260.0, range);
  color = color * (1.0 - image.a) + vec4(image.rgb * vec3(0.78, 0.88, 0.9) * sunlit + 0.15 * image.a * _ColorWater.rgb, image.a);

  // Where crests pile up they break: solid white at the heart, and a lace of foam around it.
  float breaking = 0.55 * broad.w + 0.45 * broad.z + 0.6 * middle.w + 0.2 * _Gale * vSwell.z - mix(0.6, 0.16, _Gale);
  float lace = 1.0 - 3.2 * min(abs(fine.w), abs(fine.y + middle.x));
  float foam = smoothstep(0.0, 0.4, breaking) * smoothstep(0.55, 1.25, lace + 0.9 * breaking);
  color = mix(color, vec4(min(_ColorAmbient.rgb + 0.55 * _ColorSun.rgb, 1.0), 1.0), 0.8 * foam);
#endif
  fragColor = mix(color, vec4(vHaze.rgb, 1.0), vHaze.a);
#ifdef RICH
  fragColor.rgb += _ColorSun.rgb * glitter(toEye, range, 0.34 * middle.xy + 0.6 * fine.xy, mirrored.a);
#endif
}
#endif
