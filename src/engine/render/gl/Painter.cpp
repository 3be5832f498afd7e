/*
 * Turns a mesh, a material and a matrix into GL calls for one pass, whose eye, lens and light come
 * from a `View`. Single meshes and ready batches both end in `Submit`, which puts the program in
 * use, sets state, matrices, values and textures, and then draws the ranges. Large still meshes
 * are first cut down to the runs of triangles that may be seen. A program remembers what was last
 * sent to it, across passes too, so that unchanged values are not sent again.
 */
#include "engine/render/gl/Painter.h"

#include <bit>

#include "engine/render/Frustum.h"
#include "engine/render/Orientation.h"
#include "engine/render/gl/GlyphAtlas.h"
#include "engine/render/gl/GpuTexture.h"
#include "engine/render/gl/ShadowMap.h"

namespace {

constexpr PropertyName kColor = "_Color";
constexpr PropertyName kTiling = "_MainTex_ST";
constexpr PropertyName kGlyphs = "_Glyphs";

constexpr PropertyName kStillCaster = "_StillCaster";
constexpr size_t kLeastVerticesWithSides = 2000;
/// To draw so much that is not seen is cheaper than another draw call.
constexpr int kMostSkippedIndices = 3 * 50;

/// Land and towns: large, solid, and never moved by their shaders.
bool HasSides(const Mesh& mesh, const Material& material) {
  // The sides stand in for the whole mesh, so it must have a single submesh. To leave out a side
  // that looks away is right only where back faces are culled.
  return mesh.vertices.size() >= kLeastVerticesWithSides && mesh.submeshes.size() == 1 &&
         material.cull == CullMode::back && material.GetFloat(kStillCaster) != 0;
}

// A batch carries these two in its vertices, so the uniforms must stay neutral, or they would
// count twice.
bool IsWorkedIntoBatches(PropertyName name) { return name == kColor || name == kTiling; }

void Switch(GLenum capability, bool on) { on ? glEnable(capability) : glDisable(capability); }

// Alpha blending adds up the coverage in the target's own alpha: 0.5 over 0.5 gives 0.5 + 0.5 *
// 0.5 = 0.75. Adding and multiplying leave that alpha as it was.
void SetBlend(BlendMode blend) {
  Switch(GL_BLEND, blend != BlendMode::opaque);
  switch (blend) {
    case BlendMode::opaque: break;
    case BlendMode::alpha:
      glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
      break;
    case BlendMode::add: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE); break;
    case BlendMode::multiply: glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE); break;
    case BlendMode::premultiplied: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
  }
}

// Writes to the program in use, so `glUseProgram` must come first. Types other than floats and
// their vectors are kept as a float too, and rounded here.
void Send(const Shader::Uniform& uniform) {
  const float* value = &uniform.current.x;
  switch (uniform.type) {
    case GL_FLOAT: glUniform1fv(uniform.location, 1, value); break;
    case GL_FLOAT_VEC2: glUniform2fv(uniform.location, 1, value); break;
    case GL_FLOAT_VEC3: glUniform3fv(uniform.location, 1, value); break;
    case GL_FLOAT_VEC4: glUniform4fv(uniform.location, 1, value); break;
    default: glUniform1i(uniform.location, RoundToInt(*value));
  }
}

/// What a sampler shows when nothing was given to it: white, or a plain sky.
const Texture& BlankTexture(GLenum samplerType) {
  static const Texture white = [] {
    Texture texture(1, 1);
    texture.smooth = texture.mipmaps = false;
    return texture;
  }();
  static const CubeMap sky = [] {
    CubeMap cube(1);
    for (int face = 0; face < CubeMap::kFaceCount; ++face) cube.SetPixel(face, 0, 0, Hex(0x9CC0E0));
    return cube;
  }();
  return samplerType == GL_SAMPLER_CUBE ? sky : white;
}

}  // namespace

Painter::Painter(const View& view) : view(view) {
  glViewport(int(view.pixels.x), int(view.pixels.y), int(view.pixels.width), int(view.pixels.height));
  SetClip(std::nullopt);
}

void Painter::Clear(std::optional<Color> color, bool depth) {
  if (color) glClearColor(color->r, color->g, color->b, color->a);
  // `glClear` obeys the depth mask and the scissor but not the viewport, hence the mask and the
  // clip. A clip that was set earlier is gone afterwards.
  glDepthMask(GL_TRUE);
  SetClip(view.pixels);
  glClear((color ? GL_COLOR_BUFFER_BIT : 0) | (depth ? GL_DEPTH_BUFFER_BIT : 0));
  SetClip(std::nullopt);
}

void Painter::SetClip(const std::optional<Rect>& pixels) {
  Switch(GL_SCISSOR_TEST, pixels.has_value());
  if (pixels) glScissor(int(pixels->x), int(pixels->y), int(pixels->width), int(pixels->height));
}

void Painter::Draw(const Mesh& mesh, int submesh, const Material& material, const Mat4& model) {
  GpuMesh& copy = GpuMesh::Of(mesh);
  // Whether a side faces the eye is judged from a point, which an orthographic lens does not have.
  if (HasSides(mesh, material) && !view.orthographic) {
    Submit(copy, SeenSides(copy.Sides(mesh), model), material, model, false);
  } else {
    Submit(copy, {{copy.Submesh(submesh)}}, material, model, false);
  }
}

void Painter::DrawBatch(const GpuMesh& mesh, GpuMesh::Range range, const Material& material) {
  Submit(mesh, {{range}}, material, Mat4(1), true);
}

// The frustum and the eye are brought into the mesh's own space, so that the bounds of the sides
// can be tested as they are.
std::vector<GpuMesh::Range> Painter::SeenSides(const std::vector<MeshSide>& sides, const Mat4& model) const {
  const Frustum frustum(view.viewProjection * model);
  const Vec3 eye = glm::inverse(model) * view.eye[3];
  std::vector<GpuMesh::Range> seen;
  for (const MeshSide& side : sides) {
    if (!side.Faces(eye) || !frustum.Touches(side.bounds)) continue;
    // Needs the sides in rising order of `first`. After a run of 300 indices from 0, a side of 90
    // at 420 skips 120, so the run grows to 420 + 90 = 510. A side at 460 would skip 160 and begin
    // a run of its own.
    if (!seen.empty() && side.first - seen.back().first - seen.back().count <= kMostSkippedIndices) {
      seen.back().count = side.first + side.count - seen.back().first;
    } else {
      seen.push_back({side.first, side.count});
    }
  }
  return seen;
}

void Painter::Submit(const GpuMesh& mesh, std::span<const GpuMesh::Range> ranges, const Material& material,
                     const Mat4& model, bool batched) {
  Shader::Program* program = material.shader ? material.shader->Compiled() : nullptr;
  if (!program || ranges.empty() || ranges[0].count == 0) return;
  glUseProgram(program->name);
  // A mirroring matrix and an upside-down view each reverse the winding, so both together cancel
  // out.
  SetState(material, IsMirroring(model) != view.upsideDown);
  SetMatrices(*program, model);
  SetValues(*program, material, batched);
  BindTextures(*program, material);
  for (const GpuMesh::Range range : ranges) {
    mesh.Draw(range);
    statistics.drawCalls += 1;
    statistics.triangles += range.count / 3;
  }
}

void Painter::SetState(const Material& material, bool mirrored) const {
  SetBlend(material.blend);
  glFrontFace(mirrored ? GL_CCW : GL_CW);
  Switch(GL_CULL_FACE, material.cull != CullMode::off);
  glCullFace(material.cull == CullMode::front ? GL_FRONT : GL_BACK);
  // Switching the test off would stop the writing too.
  Switch(GL_DEPTH_TEST, material.depthTest || material.depthWrite);
  glDepthFunc(material.depthTest ? GL_LEQUAL : GL_ALWAYS);
  glDepthMask(material.depthWrite);
  Switch(GL_POLYGON_OFFSET_FILL, material.depthBias != 0);
  // A negative offset pulls towards the eye, so a positive bias wins over a surface in the same
  // plane.
  glPolygonOffset(-material.depthBias, -material.depthBias);
}

void Painter::SetMatrices(Shader::Program& program, const Mat4& model) const {
  glUniformMatrix4fv(program.model, 1, GL_FALSE, &model[0].x);
  // GL ignores what is sent to location -1, so the other uniforms need no check. This one saves
  // working out the matrix.
  if (program.normalMatrix >= 0) {
    const glm::mat3 normalMatrix = NormalMatrix(model);
    glUniformMatrix3fv(program.normalMatrix, 1, GL_FALSE, &normalMatrix[0].x);
  }
  // Passes count from 1 and a new program holds 0, so its first draw in a pass sends these. Later
  // changes to the view's matrices or lights would not reach it within that pass.
  if (program.pass == pass) return;
  program.pass = pass;
  glUniformMatrix4fv(program.view, 1, GL_FALSE, &view.worldToEye[0].x);
  glUniformMatrix4fv(program.viewProjection, 1, GL_FALSE, &view.viewProjection[0].x);
  glUniform4fv(program.lightPositions, View::kMaxPointLights, &view.lightPositions[0].x);
  glUniform4fv(program.lightColors, View::kMaxPointLights, &view.lightColors[0].x);
}

void Painter::SetValues(Shader::Program& program, const Material& material, bool batched) const {
  for (Shader::Uniform& uniform : program.values) {
    // In a batch the fallback is taken at once, so neither the view nor the globals can override
    // it.
    const Vec4* value =
        batched && IsWorkedIntoBatches(uniform.name) ? &uniform.fallback : material.FindValue(uniform.name);
    if (!value) value = view.properties.FindValue(uniform.name);
    if (!value) value = Graphics::globals.FindValue(uniform.name);
    if (!value) value = &uniform.fallback;
    if (*value == uniform.current) continue;
    uniform.current = *value;
    Send(uniform);
  }
}

void Painter::BindTextures(const Shader::Program& program, const Material& material) const {
  GLenum unit = GL_TEXTURE0;
  for (const Shader::Uniform& sampler : program.textures) {
    // The unit must move on before any `continue`, because `Shader::ListUniforms` tied each
    // sampler to the unit of its index.
    glActiveTexture(unit++);
    if (sampler.name == kGlyphs) {
      GlyphAtlas::Bind();
      continue;
    }
    if (sampler.type == GL_SAMPLER_2D_SHADOW) {
      ShadowMap::Bind(view, sampler.name);
      continue;
    }
    const Texture* texture = material.FindTexture(sampler.name);
    if (!texture) texture = view.properties.FindTexture(sampler.name);
    if (!texture) texture = Graphics::globals.FindTexture(sampler.name);
    GpuTexture::Bind(texture ? *texture : BlankTexture(sampler.type), texture && material.clampTextures);
  }
}

uint64_t Painter::BatchKey(const Material& material, const Shader::Program& program) {
  uint64_t key = program.name;
  const auto mix = [&](uint64_t bits) { key = std::rotl((key ^ bits) * 0x9E3779B97F4A7C15, 29); };
  mix(uint64_t(std::bit_cast<uint32_t>(material.depthBias)) << 32);
  // The fields keep to bits of their own: a cull of 2 with depth test and depth writing adds 32 +
  // 4 + 2 = 38 to the blend, which starts at bit 8.
  mix(int(material.blend) << 8 | int(material.cull) << 4 | material.depthTest << 2 | material.depthWrite << 1 |
      material.clampTextures);
  for (const Shader::Uniform& sampler : program.textures)
    mix(reinterpret_cast<uintptr_t>(material.FindTexture(sampler.name)));
  for (const Shader::Uniform& uniform : program.values) {
    const Vec4* value = IsWorkedIntoBatches(uniform.name) ? nullptr : material.FindValue(uniform.name);
    if (!value) continue;
    // Unset values are skipped, so the name must go in as well. Otherwise the same number under
    // two different names would look alike.
    mix(uniform.name.hash);
    for (int i = 0; i < 4; ++i) mix(std::bit_cast<uint32_t>((*value)[i]));
  }
  return key;
}
