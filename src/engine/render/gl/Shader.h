#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Properties.h"
#include "engine/render/gl/GlName.h"

/// A file of `content/shaders/` with a set of macros defined. It is compiled when it is first drawn with.
class Shader {
public:
  /// A number, vector or texture that the program takes from the properties.
  struct Uniform {
    PropertyName name;
    GLint location = -1;
    GLenum type = 0;
    Vec4 fallback;
    /// What the program holds now.
    Vec4 current;
  };

  struct Program {
    GlName name{GlName::program};
    bool linked = false;
    std::vector<Uniform> values;
    /// Each uses the texture unit of its index.
    std::vector<Uniform> textures;
    GLint model = -1, normalMatrix = -1, view = -1, viewProjection = -1, lightPositions = -1, lightColors = -1;
    /// The pass whose matrices and lights it holds.
    uint64_t pass = 0;
  };

  /// Empty when there is no such file. `defines` are words: "GLOSSY WAVES=4".
  static std::shared_ptr<Shader> Load(const std::string& name, const std::string& defines);
  Shader(std::string name, std::string defines);

  const std::string& Name() const { return name; }
  const std::string& Defines() const { return defines; }
  /// Whether it said `#pragma batch`.
  bool AllowsBatching() const { return batching; }
  /// Null, with an error logged the first time, when it does not compile.
  Program* Compiled();

private:
  void ReadFile(const std::string& path);
  void CompileStage(GLenum stage);
  void Link();
  void ListUniforms();
  void Report(std::string_view compilerLog) const;

  std::string name;
  std::string defines;
  std::string source;
  /// The file and those it includes; the compiler knows them by their index.
  std::vector<std::string> files;
  bool batching = false;
  std::unique_ptr<Program> program;
};
