/*
 * Holds a mesh with one material slot for each sub-mesh, and keeps the list of enabled renderers.
 * What content writes waits in `touches` until something first needs the finished state; Settle
 * then applies it once. The material accessors and LocalBounds settle first, so they can be called
 * at any time. A slot either shares its material or owns a copy, and colours, textures and
 * settings applied here go to owned copies.
 */
#include "engine/render/Renderer.h"

#include <fmt/core.h>

#include <utility>

#include "engine/core/Str.h"
#include "engine/render/Texture.h"
#include "engine/scene/Reflection.h"

// Registers a member under the name that content knows it by.
#define FIELD_AS(name, member) \
  info.AddField(name, offsetof(Self, member), Reflection::kFieldType<decltype(std::declval<Self>().member)>)

COMPONENT(Renderer, FIELDS(mesh, cullDistance, order), FIELD_AS("material", slots), FIELD_AS("color", touches.color),
          FIELD_AS("texture", touches.texture), FIELD_AS("icon", touches.icon), FIELD_AS("tiling", touches.tiling),
          FIELD_AS("offset", touches.offset), FIELD_AS("set", touches.set));

namespace {

std::vector<Renderer*> enabledRenderers;

std::shared_ptr<Texture> LoadIcon(std::string_view name) { return Texture::Load(fmt::format("icon:{}", name)); }

/// Takes "name: value; name: value", and tells whether it all made sense.
bool SetProperties(Properties& properties, std::string_view text) {
  // Stops at the first setting that fails, and those before it stay applied. A blank piece, as
  // after a final semicolon, is fine.
  return std::ranges::all_of(Str::Words(text, ";"), [&](std::string_view setting) {
    const size_t colon = setting.find(':');
    if (colon == setting.npos) return Str::Trim(setting).empty();
    return properties.SetFromText(Str::Trim(setting.substr(0, colon)), Str::Trim(setting.substr(colon + 1)));
  });
}

}  // namespace

Renderer::Slot& Renderer::Slot::operator=(const Slot& other) {
  // Two renderers must not hold the same owned material, or a change to one would show on the
  // other.
  material = other.own ? other.material->Copy() : other.material;
  own = other.own;
  return *this;
}

std::optional<Renderer::Slot> Renderer::Slot::Parse(std::string_view name) {
  std::shared_ptr<Material> material = Material::Load(name);
  return material ? std::optional(Slot(std::move(material))) : std::nullopt;
}

const std::vector<Renderer*>& Renderer::All() { return enabledRenderers; }

void Renderer::OnEnabled() {
  listIndex = enabledRenderers.size();
  enabledRenderers.push_back(this);
  // One that code has just added waits for its mesh, which decides the default material.
  if (mesh || touches.texture || !touches.icon.empty()) Settle();
}

void Renderer::OnDisabled() {
  // The last renderer takes the freed place, so removal needs no search: A, B, C without A becomes
  // C, B. Its index must follow, or its own removal would hit the wrong entry.
  enabledRenderers[listIndex] = enabledRenderers.back();
  enabledRenderers[listIndex]->listIndex = listIndex;
  enabledRenderers.pop_back();
}

void Renderer::Settle() const {
  // Const getters may be the first to need the finished state, hence the cast.
  if (!settled) const_cast<Renderer*>(this)->ApplyTouches();
}

void Renderer::ApplyTouches() {
  // Must be set first: OwnMaterial below leads back to Settle, which would otherwise call this
  // method without end.
  settled = true;
  const Touches written = std::exchange(touches, {});
  // The mesh comes before the material, because DefaultMaterial goes by the mesh's name.
  if (!mesh && (written.texture || !written.icon.empty())) mesh = Mesh::Load("quad");
  if (slots.empty()) slots.emplace_back(Material::Load(DefaultMaterial()));
  if (written.color) OwnMaterial()->SetColor(*written.color);
  if (written.texture) OwnMaterial()->SetTexture("_MainTex", written.texture);
  if (!written.icon.empty()) SetIcon(written.icon);
  if (written.tiling) {
    OwnMaterial()->SetTextureScale("_MainTex", *written.tiling);
    // A tiling such as (2, 1) needs a repeating texture, so it ends clamping. A smaller one leaves
    // the material's choice as it is.
    OwnMaterial()->clampTextures &= written.tiling->x <= 1 && written.tiling->y <= 1;
  }
  if (written.offset) OwnMaterial()->SetTextureOffset("_MainTex", *written.offset);
  // Applied last, so these settings win over the colour, texture and tiling above.
  if (!written.set.empty() && !SetProperties(*OwnMaterial(), written.set)) {
    ReportProblem(fmt::format("cannot set \"{}\"", written.set));
  }
}

const char* Renderer::DefaultMaterial() const {
  return mesh && (mesh->name == "quad" || mesh->name == "disc") ? "ui" : "lit";
}

void Renderer::Verify() const { Settle(); }

const std::shared_ptr<Material>& Renderer::SharedMaterial(int slot) const {
  // Gives the returned reference something lasting to refer to when there is no such slot.
  static const std::shared_ptr<Material> none;
  return slot >= 0 && slot < MaterialCount() ? slots[slot].material : none;
}

// The reference leads into `slots`, so adding slots may invalidate it. An empty slot gets a new
// material first.
const std::shared_ptr<Material>& Renderer::OwnMaterial(int slot) {
  if (!SharedMaterial(slot)) SetMaterial(std::make_shared<Material>(), slot);
  Slot& entry = slots[slot];
  // Copies on the first call only; later calls find the slot owned and return the same copy.
  if (!std::exchange(entry.own, true)) entry.material = entry.material->Copy();
  return entry.material;
}

void Renderer::SetMaterial(std::shared_ptr<Material> material, int slot) {
  if (slot >= MaterialCount()) slots.resize(slot + 1);
  // Setting the material that is already there keeps its ownership; another one is shared until
  // OwnMaterial copies it. A negative slot throws in `at`.
  if (slots.at(slot).material != material) slots[slot] = Slot(std::move(material));
}

int Renderer::MaterialCount() const {
  Settle();
  return int(slots.size());
}

std::vector<std::shared_ptr<Material>> Renderer::SharedMaterials() const {
  Settle();
  std::vector<std::shared_ptr<Material>> materials;
  for (const Slot& slot : slots) materials.push_back(slot.material);
  return materials;
}

void Renderer::SetMaterials(const std::vector<std::shared_ptr<Material>>& materials) {
  Settle();
  // An empty list still leaves one slot, without a material.
  slots.resize(std::max<size_t>(materials.size(), 1));
  for (size_t i = 0; i < slots.size(); ++i) SetMaterial(i < materials.size() ? materials[i] : nullptr, int(i));
}

void Renderer::SetIcon(std::string_view name) {
  // The mesh comes first, since OwnMaterial may settle and pick the default material by it.
  if (!mesh) mesh = Mesh::Load("quad");
  std::shared_ptr<Texture> icon = LoadIcon(name);
  if (!icon) ReportProblem(fmt::format("there is no icon \"{}\"", name));
  // An unknown icon is reported and also clears the texture, so the former icon does not linger.
  OwnMaterial()->SetTexture("_MainTex", std::move(icon));
}

Bounds Renderer::LocalBounds() const {
  Settle();
  return mesh ? mesh->bounds : Bounds{};
}

Bounds Renderer::WorldBounds() const { return LocalBounds().Transformed(object->WorldMatrix()); }

const Mesh* Renderer::Geometry(const Mat4&, float distance) { return mesh ? &mesh->AtDistance(distance) : nullptr; }
