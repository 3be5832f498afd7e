// Everything on a ship that is made of wood, paint, iron or glass. The alpha of a vertex's colour
// names its paint and its pattern (see models/ships/Finish.h); texture coordinates are in metres.
// STREET has lamplight by night, as much of it as the first texture coordinate says.
// HULL shoots holes into the planking as _HP falls from 1 to 0, and mirrors the water, _Color, low on the side.
#include "surface.glsl"
#include "lighting.glsl"
#include "shadows.glsl"

// Ships are all small triangles, and each costs by what it hands on, so that is packed tightly.
VARYING vec4 vPaint; // and the height
VARYING vec4 vLight; // and how brightly the sun glints
VARYING vec4 vSun;   // the place in the shadow map, and how squarely the sun strikes
VARYING vec4 vHaze;
VARYING vec3 vWood;       // the place on it, and 1 if it is carved or -1 if it is glazed
flat VARYING vec4 vGrid;  // half a joint's width in cells (xy), stagger of the rows, variation of the cells
flat VARYING vec4 vJoint; // the joints' colour and strength

#ifdef VERTEX
uniform vec4 _Color1, _Color2, _Color3, _Color4, _ColorS;
#ifdef STREET
uniform float _Latern;
uniform vec4 _Candle;
#endif

// Plain, side planks, deck planks, window panes, grating, carving, panelling.
const vec2 cellMetres[7] = vec2[](vec2(1.0), vec2(5.5, 0.3), vec2(6.0, 0.26), vec2(1.0),
                                  vec2(0.22), vec2(0.8, 0.45), vec2(0.9, 4.0));
const vec4 grids[7] = vec4[](vec4(0.0), vec4(0.003, 0.05, 0.37, 0.17), vec4(0.003, 0.06, 0.29, 0.14),
                             vec4(0.09, 0.08, 0.0, 0.5), vec4(0.22, 0.22, 0.0, 0.0), vec4(0.0),
                             vec4(0.05, 0.0, 0.0, 0.12));
const vec4 joints[7] = vec4[](vec4(0.0), vec4(0.04, 0.03, 0.02, 0.5), vec4(0.16, 0.11, 0.07, 0.55),
                              vec4(0.86, 0.8, 0.64, 1.0), vec4(0.6, 0.47, 0.3, 1.0), vec4(0.0),
                              vec4(0.04, 0.03, 0.02, 0.45));

#ifdef HULL
vec3 stirred(vec3 world) { return world; }
#else
// Sailors shift their weight and work with their hands; aUv2 is how much of each a vertex takes. Those in other
// trousers keep another time, and so do the members of a crowd, whom the whole part of aUv2.x counts.
vec3 stirred(vec3 world) {
  float beat = 1.9 * _Time + 41.0 * _Color3.g + 2.4 * floor(aUv2.x);
  return world + fract(aUv2.x) * vec3(0.07 * sin(0.6 * beat), 0.03 * sin(beat), 0.07 * cos(0.7 * beat)) +
         aUv2.y * vec3(0.0, 0.13 * sin(beat), 0.0);
}
#endif

void main() {
  emitVertex(stirred(toWorld(aPosition)));
  int code = int(aColor.a * 255.0 + 0.5);
  int coat = code & 7;
  int pattern = min(code >> 3, 6);
  vec3 paint = coat == 1 ? _Color1.rgb : coat == 2 ? _Color2.rgb : coat == 3 ? _Color3.rgb
             : coat == 4 ? _Color4.rgb : coat == 5 ? _ColorS.rgb : vec3(1.0);
  vPaint = vec4(aColor.rgb * paint, vWorld.y);
  vWood = vec3(aUv / cellMetres[pattern], pattern == 5 ? 1.0 : pattern == 3 ? -1.0 : 0.0);
  vGrid = grids[pattern];
  vJoint = pattern == 5 ? vec4(_ColorS.rgb, 0.0) : joints[pattern];

  vec3 normal = normalize(vNormal);
  // Light thrown up by the water keeps the shaded side readable.
  float glint = sunGlint(vWorld, normal, 14.0).g / max(_ColorSun.g, 0.01) * (coat == 5 ? 0.45 : 0.1);
  vec3 thrown = 0.2 * _ColorSun.rgb * (0.55 - 0.45 * dot(normal, -_SunDir.xyz)) * (1.0 - abs(normal.y));
  vLight = vec4(lightAt(vWorld, normal) + thrown, glint);
#ifdef STREET
  vLight.rgb *= 1.0 - 0.45 * _Latern * (1.0 - _ColorSun.r); // as in town.glsl
  vLight.rgb += aUv.x * _Latern * (1.0 - 0.6 * _ColorSun.r) * _Candle.rgb * vec3(1.0, 0.85, 0.6);
  // By the moon alone, clothes have hardly any colour.
  float moonlight = smoothstep(0.05, 0.2, _ColorSun.b - _ColorSun.r) * max(1.0 - 2.0 * aUv.x, 0.0);
  vPaint.rgb = mix(vPaint.rgb, vec3(dot(vPaint.rgb, vec3(0.3, 0.5, 0.2))), 0.75 * moonlight);
#endif
  vSun = vec4(movingPlace(vWorld, normal, 0.22), sunFacing(normal));
  vHaze = hazeAt(vWorld);
}
#else
uniform float _HP;
uniform float _Latern;

const vec3 candleLight = vec3(1.0, 0.74, 0.34);

float hash(vec2 cell) {
  vec3 p = fract(cell.xyx * 0.1031);
  p += dot(p, p.yzx + 33.33);
  return fract((p.x + p.y) * p.z);
}

// A running scroll of gilt leaves.
float carving(vec2 at, float blur) {
  vec2 turn = at * 6.2832;
  float leaf = sin(turn.x + 1.4 * sin(turn.y)) * cos(turn.y + 1.4 * sin(turn.x));
  return mix(smoothstep(0.05, 0.4, leaf), 0.4, min(blur * 3.0, 1.0));
}

#ifdef HULL
// Each patch of planking has a shot hole that opens once the hull is weak enough.
vec3 damaged(vec3 color, vec2 at) {
  vec2 patches = at * vec2(2.2, 0.17);
  vec2 cell = floor(patches);
  float luck = hash(cell + 7.0);
  vec2 offset = (fract(patches) - 0.3 - 0.4 * vec2(hash(cell), fract(luck * 17.0))) * vec2(2.5, 1.76);
  offset.x *= 0.55 + 0.8 * hash(vec2(floor(at.y * 3.0), cell.x));
  float reach = length(offset) + step(luck, _HP + 0.02) * 9.0;
  color *= mix(0.4, 1.0, smoothstep(0.3, 0.7, reach)) * (0.72 + 0.28 * _HP);
  color = mix(vec3(0.78, 0.62, 0.38), color, smoothstep(0.33, 0.37, reach));
  return color * smoothstep(0.22, 0.27, reach);
}
#endif

void main() {
  vec2 place = vWood.xy;
  vec2 blur = fwidth(place) + 1e-4;
  vec2 at = vec2(place.x + floor(place.y) * vGrid.z, place.y);
  vec2 toJoint = 0.5 - abs(fract(at) - 0.5);
  // Joints thinner than a pixel fade to their share of the surface instead of flickering.
  vec2 cover = clamp((vGrid.xy - toJoint) / blur + 0.5, vec2(0.0), min(2.0 * vGrid.xy / blur, 1.0));
  cover = mix(cover, 2.0 * vGrid.xy, smoothstep(0.25, 0.6, blur));
  float joint = (cover.x + cover.y - cover.x * cover.y) * vJoint.a;
  float grain = (hash(floor(at)) - 0.5) * vGrid.w * max(1.0 - 0.7 * blur.y, 0.0);

  // Close by, the grain of each plank shows.
  float bend = sin(9.0 * at.x + 90.0 * grain);
  float fibre = sin(21.0 * at.y + 2.6 * bend + 70.0 * grain) + 0.8 * sin(50.0 * at.y - 3.0 * bend) * max(1.0 - 14.0 * blur.y, 0.0);
  grain += vGrid.z * 0.085 * fibre * max(1.0 - 7.0 * blur.y, 0.0);

  vec3 albedo = mix(vPaint.rgb * (1.0 + grain), vJoint.rgb, joint);
  if (vWood.z > 0.5) albedo = mix(albedo, vJoint.rgb, carving(place, blur.y));
#ifdef HULL
  // Rust and salt run down the side from the ports and scuppers.
  float run = 14.0 * place.x;
  float stain = mix(hash(vec2(floor(run), 3.0)), hash(vec2(floor(run) + 1.0, 3.0)), fract(run));
  albedo *= 1.04 - step(0.3, vGrid.z) * stain * stain * (0.15 + 0.08 * sin(0.9 * place.y + 9.0 * stain));
  if (_HP < 0.98 && vGrid.z > 0.3) albedo = damaged(albedo, place);
#endif
  float sun = sunshine(_MovingShadows, vSun.xyz);
  vec3 color = albedo * (vLight.rgb - sunLost(vSun.w, sun)) + sun * vLight.w * _ColorSun.rgb * (0.3 + albedo);
#ifdef HULL
  color += 0.22 * _Color.rgb * (1.0 - smoothstep(0.0, 2.5, vPaint.w));
#endif
  color = mix(color, candleLight * (1.0 + grain), max(-vWood.z, 0.0) * _Latern * (1.0 - joint));
  fragColor = vec4(mix(drown(color, vPaint.w), vHaze.rgb, vHaze.a), 1.0);
}
#endif
