/*
 * Turns a GLSL file and its includes into a linked GL program. The constructor only gathers the
 * source into one text; the first call of `Compiled` builds both stages from it, links them and
 * lists the uniforms that a painter fills in. The numbers written into `#line` are indices into
 * `files`, by which `Report` turns the driver's messages back into file names.
 */
#include "engine/render/gl/Shader.h"

#include <map>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/Str.h"
#include "engine/render/gl/GpuMesh.h"

namespace {

using InfoLog = std::array<char, 2048>;

std::string PathOf(const std::string& name) { return "shaders/" + name + ".glsl"; }

// Both stages share one source, which tells them apart by `VERTEX` and `FRAGMENT`. The version has
// to be the very first line.
std::string Preamble(GLenum stage, std::string_view defines) {
  std::string preamble = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
  preamble += "precision highp sampler2D;\nprecision highp samplerCube;\nprecision highp sampler2DShadow;\n";
  preamble +=
      stage == GL_VERTEX_SHADER ? "#define VERTEX\n#define VARYING out\n" : "#define FRAGMENT\n#define VARYING in\n";
  // "GLOSSY WAVES=4" becomes `#define GLOSSY` and `#define WAVES 4`.
  for (const std::string& define : Str::Words(defines)) preamble += "#define " + Str::Replace(define, "=", " ") + "\n";
  return preamble;
}

Vec4 FallbackOf(std::string_view uniform) {
  return uniform == "_Color" ? kWhite : uniform.ends_with("_ST") ? Vec4(1, 1, 0, 0) : Vec4();
}

}  // namespace

std::shared_ptr<Shader> Shader::Load(const std::string& name, const std::string& defines) {
  static std::map<std::pair<std::string, std::string>, std::shared_ptr<Shader>> loaded;
  // The defines are compared as text, so the same words in another order make another shader. A
  // missing file leaves an empty entry, and is looked for again at the next call.
  std::shared_ptr<Shader>& shader = loaded[{name, defines}];
  if (!shader && Content::Exists(PathOf(name))) shader = std::make_shared<Shader>(name, defines);
  return shader;
}

Shader::Shader(std::string name, std::string defines) : name(std::move(name)), defines(std::move(defines)) {
  ReadFile(PathOf(this->name));
}

void Shader::ReadFile(const std::string& path) {
  // A file goes in once, however often it is included, which also ends a circle of includes.
  if (std::ranges::find(files, path) != files.end()) return;
  const size_t number = files.size();
  files.push_back(path);
  source += fmt::format("#line 1 {}\n", number);
  int lineNumber = 0;
  for (const std::string& line : Str::Split(Content::Read(path), '\n')) {
    ++lineNumber;
    if (const auto quoted = Str::Split(line, '"'); line.starts_with("#include") && quoted.size() == 3) {
      ReadFile("shaders/include/" + quoted[1]);
      source += fmt::format("#line {} {}\n", lineNumber + 1, number);
    } else {
      batching |= line.starts_with("#pragma batch");
      source += line + "\n";
    }
  }
}

Shader::Program* Shader::Compiled() {
  // A program that failed to link is kept, so it is neither compiled nor reported again at every
  // draw. It is built anew once its GL name is no longer alive.
  if (!program || !program->name.IsAlive()) {
    program = std::make_unique<Program>();
    CompileStage(GL_VERTEX_SHADER);
    CompileStage(GL_FRAGMENT_SHADER);
    Link();
  }
  return program->linked ? program.get() : nullptr;
}

void Shader::CompileStage(GLenum stage) {
  const std::string text = Preamble(stage, defines) + source;
  const char* const start = text.c_str();
  const GLuint shader = glCreateShader(stage);
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  GLint compiled = GL_FALSE;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  if (!compiled) {
    InfoLog log{};
    glGetShaderInfoLog(shader, log.size(), nullptr, log.data());
    Report(log.data());
  }
  glAttachShader(program->name, shader);
  // This only marks the shader; GL keeps it for as long as it is attached to the program.
  glDeleteShader(shader);
}

void Shader::Link() {
  // Locations take effect at the next link, so they must be bound before it. As they are the same
  // in every program, a mesh fits whichever shader draws it.
  for (GLuint location = 0; location < GpuVertex::kAttributeNames.size(); ++location) {
    glBindAttribLocation(program->name, location, GpuVertex::kAttributeNames[location]);
  }
  glLinkProgram(program->name);
  GLint linked = GL_FALSE;
  glGetProgramiv(program->name, GL_LINK_STATUS, &linked);
  program->linked = linked;
  if (linked) return ListUniforms();
  InfoLog log{};
  glGetProgramInfoLog(program->name, log.size(), nullptr, log.data());
  Report(log.data());
}

void Shader::ListUniforms() {
  const auto locate = [&](const char* uniform) { return glGetUniformLocation(program->name, uniform); };
  program->model = locate("_Model");
  program->normalMatrix = locate("_NormalMatrix");
  program->view = locate("_View");
  program->viewProjection = locate("_ViewProjection");
  program->lightPositions = locate("_PointLightPos");
  program->lightColors = locate("_PointLightColor");

  // `glUniform1i` below writes to the program in use.
  glUseProgram(program->name);
  GLint count = 0;
  glGetProgramiv(program->name, GL_ACTIVE_UNIFORMS, &count);
  for (GLint index = 0; index < count; ++index) {
    std::array<char, 128> text{};
    GLint length = 0;
    GLenum type = 0;
    glGetActiveUniform(program->name, index, text.size(), nullptr, &length, &type, text.data());
    const std::string_view uniformName = text.data();
    const Uniform uniform{uniformName, locate(text.data()), type, FallbackOf(uniformName)};
    if (type == GL_SAMPLER_2D || type == GL_SAMPLER_CUBE || type == GL_SAMPLER_2D_SHADOW) {
      glUniform1i(uniform.location, GLint(program->textures.size()));
      program->textures.push_back(uniform);
    } else if (type != GL_FLOAT_MAT3 && type != GL_FLOAT_MAT4 && !uniformName.ends_with(']')) {
      // Matrices and arrays, which GL lists as "name[0]", are left out, as a `Vec4` cannot hold
      // them. The painter sends those it knows by their own locations.
      program->values.push_back(uniform);
    }
  }
}

void Shader::Report(std::string_view compilerLog) const {
  for (const std::string& line : Str::Words(compilerLog, "\n")) {
    const size_t colon = line.find(':');
    // "1:17: syntax error" becomes the path of file 1 followed by ":17: syntax error". A line
    // without a known file number is put whole under the main file.
    const std::optional<int> file = Str::ParseInt(line.substr(0, colon));
    if (file && colon != line.npos && size_t(*file) < files.size()) {
      Log::Error("content/{}{}", files[*file], line.substr(colon));
    } else {
      Log::Error("content/{}: {}", files[0], line);
    }
  }
}
