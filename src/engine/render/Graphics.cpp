/*
 * Owns the window and composes each picture, from Open through repeated calls of RenderFrame to
 * Close. DrawFrame first lets cameras with a target of their own draw, then puts the others into
 * one off-screen picture and runs the overlay hooks on top. Capture takes the same path into a
 * picture of another size. DrawRect and DrawText draw only from within those hooks, since the
 * painter they use exists no longer than that.
 */
#include "engine/render/Graphics.h"

#include <utility>

#include "engine/core/Str.h"
#include "engine/render/Camera.h"
#include "engine/render/TextLayout.h"
#include "engine/render/gl/CameraPass.h"
#include "engine/render/gl/GlyphAtlas.h"
#include "engine/render/gl/GpuTexture.h"
#include "engine/render/gl/Painter.h"
#include "engine/render/gl/Window.h"
#include "engine/scene/Hooks.h"

Properties Graphics::globals = CameraPass::Daylight();

namespace {

std::optional<Window> window;
bool software = false;
std::optional<RenderTexture> frame;
Graphics::Statistics lastFrame;
/// Set only while the overlay hooks run.
Painter* overlay = nullptr;

// Both names belong to Mesa's software renderers. The query needs a current OpenGL context, so the
// window has to be made first.
bool DetectSoftware() {
  const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return Str::Contains(renderer, "llvmpipe") || Str::Contains(renderer, "softpipe");
}

/// Whether the camera leaves nothing of what was on the screen before.
bool Covers(const Camera& camera) {
  const Rect& part = camera.viewport;
  return camera.clear == ClearMode::color && part.x <= 0 && part.y <= 0 && part.x + part.width >= 1 &&
         part.y + part.height >= 1;
}

void DrawFrame(const RenderTexture& target) {
  GlyphAtlas::MakeRoom();
  Painter::statistics = {};
  std::vector<Camera*> cameras = Camera::All();
  // Render passes over cameras without a target. Those with one go first, so that their pictures
  // are ready when the screen's cameras show them.
  for (Camera* camera : cameras) camera->Render();
  std::erase_if(cameras, [](const Camera* camera) { return camera->target != nullptr; });

  const View screen = CameraPass::FlatView(target, Screen::Size());
  // Only the first camera counts, since the others draw over it. The frame is reused, so whatever
  // it leaves uncovered would still show the last picture.
  if (cameras.empty() || !Covers(*cameras.front())) {
    CameraPass::Begin(target);
    Painter(screen).Clear(kBlack, true);
  }
  for (const Camera* camera : cameras) CameraPass::DrawInto(*camera, target);
  Painter painter(screen);
  overlay = &painter;
  Hooks::Overlay();
  // The painter is a local, and a pointer kept beyond the hooks would outlive it.
  overlay = nullptr;
  GpuTexture::EndDrawing(target);
  lastFrame = Painter::statistics;
}

Material OverlayMaterial(std::string_view name) {
  // A copy, so that switching off the depth test does not reach others who load the same material.
  Material material = *Material::Load(name);
  material.depthTest = false;
  return material;
}

}  // namespace

void Graphics::Open(const Options& options) {
  window.emplace(options.title, Screen::size, Screen::fullScreen, options.headless);
  software = DetectSoftware();
}

void Graphics::Close() {
  // The frame's texture belongs to the window's context and has to go before it.
  frame.reset();
  window.reset();
}

bool Graphics::IsOpen() { return window.has_value(); }

bool Graphics::IsSoftware() { return software; }

const Graphics::Statistics& Graphics::LastFrame() { return lastFrame; }

void Graphics::RenderFrame() {
  if (!window) return;
  const Resolution size = Screen::size;
  // Made anew only when the resolution has changed, and otherwise kept from frame to frame.
  if (!frame || Resolution{frame->Width(), frame->Height()} != size) frame.emplace(size.width, size.height);
  DrawFrame(*frame);
  if (!Window::Shown()) {
    // Nothing else would wait for the picture, and a benchmark must count all of it.
    glFinish();
    return;
  }
  window->Present(size);
  // A resized window sets the resolution for the next frame, where the frame texture is then
  // replaced. Full screen keeps the chosen resolution.
  if (!Screen::fullScreen) Screen::SetSize(window->PixelSize());
}

void Graphics::DrawRect(const Rect& area, Color color, std::shared_ptr<Texture> texture) {
  if (!overlay || color.a <= 0) return;
  Material material = OverlayMaterial("ui");
  material.SetColor(color);
  material.SetTexture("_MainTex", std::move(texture));
  // The quad is placed by its middle: an area at 10, 20 that measures 100 by 40 has its center at
  // 60, 40.
  const Vec3 size(area.width, area.height, 1), center(area.x + size.x / 2, area.y + size.y / 2, 0);
  overlay->Draw(*Mesh::Load("quad"), 0, material, Compose(center, kNoRotation, size));
}

void Graphics::DrawText(const Rect& area, std::string_view text, const TextStyle& style) {
  if (!overlay) return;
  Mesh glyphs;
  TextLayout(text, style, area.width).Build(glyphs);
  // The anchor point is a share of the area, so 0.5, 0.5 puts the text's origin in the middle.
  const Vec2 anchor = Vec2(area.x, area.y) + TextLayout::AnchorPoint(style.anchor) * Vec2(area.width, area.height);
  overlay->Draw(glyphs, 0, OverlayMaterial("text"), Compose(Vec3(anchor, 0)));
}

std::shared_ptr<Texture> Graphics::Capture(float scale) {
  // Refused inside an overlay hook, because DrawFrame would call the hooks again from within and
  // then clear the painter still in use.
  if (!window || overlay) return nullptr;
  RenderTexture target(RoundToInt(Screen::Width() * scale), RoundToInt(Screen::Height() * scale));
  DrawFrame(target);
  // The screen has no transparency, whatever shaders wrote there.
  CameraPass::Begin(target);
  // Only alpha can be written now, so the clear makes the picture opaque and leaves its colours.
  // The mask has to be opened again afterwards, or later drawing would lose its colours.
  glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_TRUE);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  GpuTexture::EndDrawing(target);
  // The pixels are fetched while the target still exists; it ends with this function, and the
  // returned texture is a copy.
  target.ReadBack();
  return std::make_shared<Texture>(target);
}

bool Graphics::SaveScreenshot(const std::string& file, float scale) {
  const std::shared_ptr<Texture> picture = Capture(scale);
  return picture && picture->SavePng(file);
}

void Graphics::CheckShaders() {
  // The materials are loaded even without a window, so errors in loading them can show up then
  // too; compiling waits for a window.
  for (const std::shared_ptr<Material>& material : Material::LoadAll()) {
    if (window && material->shader) material->shader->Compiled();
  }
}
