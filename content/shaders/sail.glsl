// Canvas: sewn from strips, glowing when the sun is behind it, with an emblem in two colours
// (white in _SymTex takes _ColorS1, black _ColorS2). aUv spans the emblem, aUv2 is in metres from
// the head of the sail. Battens, which no shot tears, have a negative aUv2.y.
// TORN shoots the cloth to rags as the alpha of _Color falls.
#pragma batch
#include "surface.glsl"
#include "lighting.glsl"
#include "shadows.glsl"

VARYING vec4 vHaze;
VARYING vec2 vCloth;
VARYING vec4 vSun; // the place in the shadow map, and how squarely the sun strikes either side
VARYING vec3 vFrontLight;
VARYING vec3 vBackLight;

#ifdef VERTEX
uniform vec4 _SymTex_ST;

vec3 canvasLight(vec3 normal) {
  vec3 through = sunLight(-normal) * vec3(0.46, 0.42, 0.33) + vec3(0.27, 0.255, 0.22) * _ColorSun.rgb;
  return 1.08 * ambientLight(normal) + 0.58 * sunLight(normal) + through + 0.3 * pointLights(vWorld, normal);
}

void main() {
  emitVertex(toWorld(aPosition));
  vUv = aUv * _SymTex_ST.xy + _SymTex_ST.zw;
  vCloth = aUv2;
  vec3 normal = normalize(vNormal);
  vFrontLight = canvasLight(normal);
  vBackLight = canvasLight(-normal);
  float sunward = dot(normal, -_SunDir.xyz);
  vSun = vec4(movingPlace(vWorld, normal * clamp(4.0 * sunward, -1.0, 1.0), 0.35), 0.36 * smoothstep(0.05, 0.7, abs(sunward)));
  vHaze = hazeAt(vWorld);
}
#else
uniform sampler2D _SymTex;
uniform vec4 _ColorS1, _ColorS2;

const float stripMetres = 0.75;

void main() {
  float strip = vCloth.x / stripMetres;
  float blur = fwidth(strip) + 1e-4;
  float seam = clamp((0.04 - (0.5 - abs(fract(strip) - 0.5))) / blur + 0.5, 0.0, 1.0);
  float weave = fract(floor(strip) * 0.618) - 0.5;
  float reefBand = (1.0 - smoothstep(0.03, 0.09, abs(abs(vCloth.y - 1.5) - 0.5)));
  float reefPoint = step(abs(fract(2.0 * strip) - 0.5), 0.07) * step(abs(abs(vCloth.y - 1.7) - 0.5), 0.18);
  float shade = 1.0 + (0.06 * weave - 0.1 * seam - 0.09 * reefBand) * max(1.0 - 1.6 * blur, 0.0);
  shade -= 0.22 * reefPoint * max(1.0 - 7.0 * blur, 0.0);
  // The cloth puckers where it is laced to its spar, and the wind runs over it in ripples.
  float pucker = sin(2.6 * vCloth.x + 1.5 * sin(0.9 * vCloth.x) + 0.25 * vCloth.x * vCloth.y) / (1.0 + 0.6 * vCloth.y * vCloth.y);
  shade += 0.085 * pucker + 0.016 * sin(1.1 * vCloth.x + 0.8 * vCloth.y + sin(0.7 * vCloth.y) - 2.2 * _Time);

  vec4 emblem = texture(_SymTex, vUv);
  emblem.a *= step(max(abs(vUv.x - 0.5), abs(vUv.y - 0.5)), 0.5);
  vec3 albedo = mix(vColor.rgb, mix(_ColorS2.rgb, _ColorS1.rgb, emblem.r), 0.92 * emblem.a);
  vec3 light = (gl_FrontFacing ? vFrontLight : vBackLight) - sunLost(vSun.w, sunshine(_MovingShadows, vSun.xyz));
#ifdef TORN
  vec4 noise = texture(_MainTex, vCloth * vec2(0.07, 0.045));
  float wear = 1.0 - vColor.a;
  float cloth = 0.45 * noise.a + 0.3 * noise.r + 0.25 * noise.g - (0.25 + 0.21 * wear) + step(vCloth.y, -5.0);
  if (cloth < 0.0) discard;
  shade *= mix(0.45, 1.0 - 0.15 * wear, smoothstep(0.0, 0.045, cloth));
#endif
  vec3 color = albedo * shade * min(light, 1.08);
  fragColor = vec4(mix(drown(color, vWorld.y), vHaze.rgb, vHaze.a), 1.0);
}
#endif
