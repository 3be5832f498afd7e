// The ring on the water that fills as a battery reloads, around a picture of its shot.
// _progress runs from 0.01 to 1.01; exactly 0.02 stands for a battery that is ready.
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
uniform float _progress;

const vec4 READY = vec4(0.5, 0.95, 0.75, 0.9);
const vec4 LOADED = vec4(1.0, 0.8, 0.4, 0.9);
const vec4 EMPTY = vec4(0.05, 0.04, 0.03, 0.35);

void main() {
  vec2 place = vUv * 2.0 - 1.0;
  float radius = length(place);
  float ready = step(abs(_progress - 0.02), 1e-5);
  float around = atan(-place.x, -place.y) / 6.2831853 + 0.5;

  vec4 ring = mix(mix(EMPTY, LOADED, step(around, _progress)), READY, ready);
  ring.a *= smoothstep(0.76, 0.8, radius) * (1.0 - smoothstep(0.94, 0.98, radius));
  vec4 shot = texture(_MainTex, place * 0.72 + 0.5);
  shot.a *= mix(0.3, 0.75, ready);
  fragColor = radius > 0.72 ? ring : shot;
}
#endif
