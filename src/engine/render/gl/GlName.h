#pragma once

#include <epoxy/gl.h>

/// Owns one OpenGL object. Assets may outlive the context; the object then went with it.
class GlName {
public:
  enum Kind { buffer, vertexArray, texture, framebuffer, renderbuffer, program };

  explicit GlName(Kind kind);
  GlName(const GlName&) = delete;
  GlName& operator=(const GlName&) = delete;
  ~GlName();

  operator GLuint() const { return name; }
  /// False once its context has closed.
  bool IsAlive() const;

private:
  Kind kind;
  int context;
  GLuint name = 0;
};
