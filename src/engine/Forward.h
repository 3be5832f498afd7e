// The engine's classes by name, for headers that only hold or pass them.
#pragma once

class Animation;
class Body;
class BoxCollider;
class Camera;
class Collider;
class Component;
class CubeMap;
class HttpRequest;
class Light;
class Line;
class Material;
class Mesh;
class MeshBuilder;
class MeshCollider;
class Object;
class Particles;
class Renderer;
class RenderTexture;
class Sound;
class SoundSource;
class SphereCollider;
class Text;
class Texture;
struct Contact;
struct RayHit;
