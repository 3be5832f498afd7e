// What nearly every shader starts with: the mesh's attributes, the camera, and the usual varyings.

uniform vec3 _CameraPos;
uniform vec4 _Color;
uniform sampler2D _MainTex;
uniform float _Time; // scaled seconds

VARYING vec3 vWorld;
VARYING vec3 vNormal;
VARYING vec2 vUv;
VARYING vec4 vColor;

#ifdef VERTEX
in vec3 aPosition;
in vec3 aNormal;
in vec2 aUv;
in vec2 aUv2;
in vec4 aColor;
in vec4 aTangent;

uniform mat4 _Model;
uniform mat3 _NormalMatrix;
uniform mat4 _ViewProjection;
uniform vec4 _MainTex_ST; // tiling in xy, offset in zw

vec3 toWorld(vec3 local) { return (_Model * vec4(local, 1.0)).xyz; }

// Puts the vertex at a world position and fills the usual varyings.
void emitVertex(vec3 world) {
  vWorld = world;
  vNormal = _NormalMatrix * aNormal;
  vUv = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
  vColor = aColor * _Color;
  gl_Position = _ViewProjection * vec4(world, 1.0);
}
#else
out vec4 fragColor;

// The unit normal of the side that the camera sees.
vec3 facingNormal() { return normalize(gl_FrontFacing ? vNormal : -vNormal); }
#endif
