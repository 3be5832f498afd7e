/*
 * Turns the XML elements in the materials folder into shared materials. The definitions are
 * gathered once, on first use, but a material is built when it is first loaded, and loads its base
 * on the way. Building keeps a fixed order: copy the base, settle shader and blend, then apply the
 * remaining attributes. A `ContentError` met while building is logged rather than passed on.
 */
#include "engine/render/Material.h"

#include <map>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/Str.h"
#include "engine/render/gl/Shader.h"
#include "engine/scene/Reflection.h"

namespace {

/// A material as content defines it. It is built when it is first asked for.
struct Definition {
  // Points into the tree that `Content::Xml` hands out, which therefore has to outlive the map.
  const XmlElement* element = nullptr;
  std::shared_ptr<Material> material;
};

// Keys are in lower case, so "Sea" and "sea" clash; the first stays and the later one is logged.
std::map<std::string, Definition> ReadDefinitions() {
  std::map<std::string, Definition> definitions;
  for (const std::string& file : Content::List("materials", ".xml")) {
    for (const XmlElement& element : Content::Xml(file).children) {
      const std::string name = element.Get("name");
      if (element.name != "Material" || name.empty()) {
        Log::Error("{}: expected a Material with a name", element.place.ToString());
      } else if (!definitions.emplace(Str::ToLower(name), Definition{&element}).second) {
        Log::Error("{}: there is already a material \"{}\"", element.place.ToString(), name);
      }
    }
  }
  return definitions;
}

std::map<std::string, Definition>& Definitions() {
  static std::map<std::string, Definition> definitions = ReadDefinitions();
  return definitions;
}

// The base overwrites the whole material, so it is copied before anything else is read. Shader and
// defines are inherited separately: an element that names another shader but no defines keeps the
// base's defines.
void ReadAncestry(Material& material, const XmlElement& element) {
  if (const XmlElement::Attribute* base = element.Find("base")) {
    const std::shared_ptr<Material> parent = Material::Load(base->value);
    if (!parent) throw ContentError(fmt::format("there is no material \"{}\"", base->value));
    material = *parent;
  }
  const Shader* inherited = material.shader.get();
  const std::string shader = element.Get("shader", inherited ? inherited->Name() : "");
  material.shader = Shader::Load(shader, element.Get("defines", inherited ? inherited->Defines() : ""));
  if (!material.shader) throw ContentError(fmt::format("there is no shader \"{}\"", shader));

  // Blending brings its own depth writing and queue: "add" gives false and 3000. They are set
  // ahead of the other attributes, so that an explicit "queue" or "depthWrite" wins wherever it
  // stands in the element.
  if (const XmlElement::Attribute* blend = element.Find("blend")) {
    Reflection::Read(material.blend, blend->value, nullptr);
    material.depthWrite = material.blend == BlendMode::opaque;
    material.queue = material.depthWrite ? Material::kOpaqueQueue : Material::kTransparentQueue;
  }
}

void ReadSetting(Material& material, const std::string& name, const std::string& value) {
  // `ReadAncestry` and `Build` deal with these; without this line they would reach `SetFromText`
  // as if they were shader properties.
  if (name == "name" || name == "base" || name == "shader" || name == "defines" || name == "blend") return;
  if (name == "queue") return ReadValue(material.queue, value);
  if (name == "depthTest") return ReadValue(material.depthTest, value);
  if (name == "depthWrite") return ReadValue(material.depthWrite, value);
  if (name == "depthBias") return ReadValue(material.depthBias, value);
  if (name == "cull") return Reflection::Read(material.cull, value, nullptr);
  if (name == "wrap") {
    if (value != "clamp" && value != "repeat") throw ContentError("wrap must be \"clamp\" or \"repeat\"");
    material.clampTextures = value == "clamp";
  } else if (!material.SetFromText(name, value)) {
    throw ContentError(fmt::format("{}: \"{}\" is no number, colour or texture", name, value));
  }
}

// The first error ends the reading: later attributes are not applied, and the material keeps what
// it had by then. The name is set last because copying the base brings the base's name along.
void Build(Material& material, const XmlElement& element) {
  try {
    ReadAncestry(material, element);
    for (const XmlElement::Attribute& attribute : element.attributes) {
      ReadSetting(material, attribute.name, attribute.value);
    }
  } catch (const ContentError& error) {
    Log::Error("{}: {}", element.place.ToString(), error.what());
  }
  material.name = element.Get("name");
}

}  // namespace

std::shared_ptr<Material> Material::Load(std::string_view name) {
  const auto found = Definitions().find(Str::ToLower(name));
  if (found == Definitions().end()) return nullptr;
  Definition& definition = found->second;
  if (!definition.material) {
    // Stored before it is built, so that a circle of bases comes to an end.
    definition.material = std::make_shared<Material>();
    Build(*definition.material, *definition.element);
  }
  return definition.material;
}

std::vector<std::shared_ptr<Material>> Material::LoadAll() {
  std::vector<std::shared_ptr<Material>> materials;
  for (const auto& [name, definition] : Definitions()) materials.push_back(Load(name));
  return materials;
}

Color Material::GetColor() const {
  constexpr PropertyName kColor = "_Color";
  const Vec4* color = FindValue(kColor);
  return color ? *color : kWhite;
}
