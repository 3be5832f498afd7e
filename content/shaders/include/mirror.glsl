// The ships and land that the water mirrors; see engine/render/WaterMirror.h.

VARYING vec3 vMirror;

#ifdef VERTEX
uniform vec4 _MirrorX, _MirrorY, _MirrorW;

void emitMirror(vec3 world) {
  vec4 level = vec4(world.x, 0.0, world.z, 1.0);
  vMirror = vec3(0.5 * dot(_MirrorX, level), 0.5 * dot(_MirrorY, level), dot(_MirrorW, level) + 1e-4);
}
#else
uniform sampler2D _Mirror;
uniform float _MirrorShown;

// Premultiplied, and clear where the water shows the sky. `tear` is a share of the screen.
vec4 mirrorImage(vec2 tear) { return _MirrorShown * textureLod(_Mirror, vMirror.xy / vMirror.z + 0.5 + tear, 0.0); }
#endif
