/*
 * Creates an OpenGL object of the given kind and deletes it again, remembering which context it
 * was made in.
 */
#include "engine/render/gl/GlName.h"

#include "engine/render/gl/Window.h"

GlName::GlName(Kind kind) : kind(kind), context(Window::ContextNumber()) {
  switch (kind) {
    case buffer: glGenBuffers(1, &name); break;
    case vertexArray: glGenVertexArrays(1, &name); break;
    case texture: glGenTextures(1, &name); break;
    case framebuffer: glGenFramebuffers(1, &name); break;
    case renderbuffer: glGenRenderbuffers(1, &name); break;
    case program: name = glCreateProgram(); break;
  }
}

GlName::~GlName() {
  // Names are only numbers that a later context hands out afresh, so deleting a dead one could
  // destroy an unrelated object.
  if (!IsAlive()) return;
  switch (kind) {
    case buffer: glDeleteBuffers(1, &name); break;
    case vertexArray: glDeleteVertexArrays(1, &name); break;
    case texture: glDeleteTextures(1, &name); break;
    case framebuffer: glDeleteFramebuffers(1, &name); break;
    case renderbuffer: glDeleteRenderbuffers(1, &name); break;
    case program: glDeleteProgram(name); break;
  }
}

bool GlName::IsAlive() const { return context == Window::ContextNumber(); }
