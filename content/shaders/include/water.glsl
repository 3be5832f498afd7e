// The ripples of the sea: three sheets of _MainTex, of unrelated sizes
// and headings, slide over each other. Every pattern fits a whole number of times into patternMetres,
// so that _SeaOrigin can wrap and nothing jumps when the world is shifted.

uniform float _Gale; // 1 in a storm

VARYING vec2 vBroad;
VARYING vec4 vChop; // the middle sheet and the fine one

#ifdef VERTEX
const float patternMetres = 4096.0;

vec2 onPattern(vec3 world) { return (world.xz - _SeaOrigin.xy) / patternMetres; }

vec2 sheet(vec2 place, vec2 repeats, float metresPerSecond) {
  float slide = fract(_SeaTime * metresPerSecond * (1.0 + 0.6 * _Gale) * length(repeats) / patternMetres);
  return vec2(dot(place, repeats) - slide, dot(place, vec2(-repeats.y, repeats.x)));
}

void emitRipples(vec3 world) {
  vec2 place = onPattern(world);
  vBroad = sheet(place, vec2(5.0, 9.0), 4.2);
  vChop = vec4(sheet(place, vec2(3.0, 37.0), 2.3), sheet(place, vec2(118.0, 111.0), 1.1));
}
#else
// One sheet: its slope in the world in xy, its height in z, its sharpness in w; each about -1 to 1.
vec4 ripples(vec2 place, vec2 heading) {
  // Sharper than usual, because a sea seen from a deck is foreshortened into a blur.
  vec4 texel = texture(_MainTex, place, -1.2) * 2.0 - 1.0;
  return vec4(texel.x * heading + texel.y * vec2(-heading.y, heading.x), texel.zw);
}

vec4 broadRipples() { return ripples(vBroad, vec2(0.486, 0.874)); }
vec4 middleRipples() { return ripples(vChop.xy, vec2(0.081, 0.997)); }
vec4 fineRipples() { return ripples(vChop.zw, vec2(0.727, 0.687)); }
#endif
