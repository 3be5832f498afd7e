// How white the water is where there is so much foam, from 0 to 1. Thin foam is a net of veins, which closes as it
// thickens. `noise` is a sample of the texture of that name.
float lace(vec4 noise, float foam) {
  float veins = 1.0 - 4.5 * abs(noise.g - 0.5);
  float pattern = 0.45 * veins + 0.45 * noise.r + 0.3 * noise.a;
  return smoothstep(0.0, 0.3, pattern - 0.88 + 0.62 * foam) * min(5.0 * foam, 1.0);
}
