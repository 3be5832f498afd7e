// An evening sea and its sky, painted on one quad that faces the camera.
#include "surface.glsl"

#ifdef VERTEX
void main() { emitVertex(toWorld(aPosition)); }
#else
const vec3 sun = vec3(0.196, 0.098, 0.976);

// Two octaves of the tiling noise.
float noise(vec2 place) { return texture(_MainTex, place).r * 0.65 + texture(_MainTex, place * 2.7 + 0.3).g * 0.35; }

vec3 sky(vec3 view) {
  float height = max(view.y, 0.0);
  float sunward = max(dot(view, sun), 0.0);
  vec3 horizon = mix(vec3(0.80, 0.62, 0.55), vec3(1.0, 0.73, 0.46), pow(sunward, 7.0));
  vec3 color = mix(horizon, vec3(0.42, 0.56, 0.68), smoothstep(0.0, 0.24, height));
  color = mix(color, vec3(0.13, 0.29, 0.50), smoothstep(0.14, 0.55, height));
  return color + vec3(1.0, 0.62, 0.40) * (0.33 * pow(sunward, 70.0) + 0.6 * pow(sunward, 1500.0));
}

vec3 cloudySky(vec3 view) {
  vec2 place = view.xz / (view.y + 0.13) * vec2(0.075, 0.11) + vec2(_Time * 0.002, 0.0);
  float density = noise(place);
  float lit = clamp(0.5 + 9.0 * (density - noise(place + vec2(0.002, 0.012))), 0.0, 1.0);
  vec3 cloud = mix(vec3(0.50, 0.46, 0.56), vec3(1.0, 0.86, 0.68), lit * 0.7 + 0.4 * pow(max(dot(view, sun), 0.0), 12.0));
  vec3 color = mix(sky(view), cloud, 0.85 * smoothstep(0.5, 0.68, density) * smoothstep(0.0, 0.09, view.y));
  return color + vec3(1.0, 0.95, 0.8) * smoothstep(0.99980, 0.99988, dot(view, sun));
}

vec3 sea(vec3 view) {
  vec2 place = view.xz / (0.002 - view.y) * vec2(0.13, 0.16);
  vec2 slope = texture(_MainTex, place + vec2(0.002, 0.005) * _Time).rg +
               texture(_MainTex, place * 3.1 + vec2(-0.008, 0.011) * _Time).gr - 1.0;
  vec3 normal = normalize(vec3(slope.x * 0.5, 1.0, slope.y * 0.8));
  vec3 mirrored = reflect(view, normal);
  mirrored.y = abs(mirrored.y);
  float grazing = pow(1.0 - max(dot(-view, normal), 0.0), 4.0);
  vec3 color = mix(vec3(0.03, 0.19, 0.27) + slope.y * vec3(0.0, 0.12, 0.1), sky(mirrored), 0.06 + 0.62 * grazing);
  color += vec3(1.0, 0.8, 0.5) * pow(max(dot(mirrored, sun), 0.0), 260.0);
  return mix(color, sky(view), 0.75 * exp(view.y * 70.0));
}

void main() {
  vec3 view = normalize(vWorld - _CameraPos);
  fragColor = vec4(view.y > 0.0 ? cloudySky(view) : sea(view), 1.0);
}
#endif
