/*
 * Turns the XML of scenes and templates into a tree of Blueprints. ReadChildren does the sorting:
 * ForEachChild hands it the elements that remain once conditions, Repeat and Group are worked out,
 * and it builds objects, places templates or adds components. Place opens a fresh Scope for a
 * template and calls ReadChildren again, so templates nest by recursion, and then Amend applies
 * what the placing element wrote inside itself. LayOut must come last, on the finished tree,
 * because a layout's size depends on children that an amendment may still add.
 */
#include "engine/scene/Blueprint.h"

#include <filesystem>
#include <map>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/Str.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Parameters.h"
#include "engine/scene/Reflection.h"

namespace {

using Attribute = XmlElement::Attribute;
using Kind = Blueprint::Kind;

// Each nested Place raises the depth by one, so a template that contains itself ends in a
// ContentError at the 42nd level instead of exhausting the stack.
constexpr int kMaxTemplateDepth = 40;

/// What holds while the elements of one placed template, or of a scene, are read.
struct Scope {
  Parameters parameters;
  /// Where each parameter that was given to the template was written.
  std::map<std::string_view, SourcePlace> origins;
  // The number of this placement, which its Slot elements are stamped with. Placements count from
  // 1 and a scene uses -1, so 0 on an object matches no slot.
  int slot = 0;
  int depth = 0;
};

/// Where the elements inside an element go.
struct Destination {
  Blueprint& object;
  // Usually the object's own list. Amend passes a separate one, because the new children still
  // have to be put in front of a slot.
  std::vector<Blueprint>& children;
  /// The object comes from a template, so a component it already has is changed rather than added.
  bool amending = false;
};

void Report(SourcePlace place, std::string_view problem) { Log::Error("{}: {}", place.ToString(), problem); }

bool IsCondition(const Attribute& attribute) { return attribute.name == "if" || attribute.name == "unless"; }

// A value that cannot be worked out is logged and read as empty, so the caller carries on with the
// rest of the element.
std::string Value(const Attribute& attribute, const Scope& scope) {
  try {
    return scope.parameters.Substitute(attribute.value);
  } catch (const ContentError& problem) {
    Report(attribute.place, problem.what());
    return {};
  }
}

std::string Value(const XmlElement& element, std::string_view name, const Scope& scope,
                  std::string_view fallback = "") {
  const Attribute* attribute = element.Find(name);
  return attribute ? Value(*attribute, scope) : std::string(fallback);
}

/// A value that is merely handed down is blamed on the line that gave it, not on the widget that uses it.
std::optional<SourcePlace> Origin(const Attribute& attribute, const Scope& scope) {
  // Only a value that is one whole brace counts: "{label}" is looked up as "label", while "Buy
  // {label}" keeps the place of its own line.
  const std::string_view value = attribute.value;
  if (!value.starts_with('{') || !value.ends_with('}')) return std::nullopt;
  const auto origin = scope.origins.find(value.substr(1, value.size() - 2));
  return origin == scope.origins.end() ? std::nullopt : std::optional(origin->second);
}

bool IsWanted(const XmlElement& element, const Scope& scope) {
  return Parameters::IsTrue(Value(element, "if", scope, "true")) &&
         !Parameters::IsTrue(Value(element, "unless", scope));
}

// "each" wins over "count" and "from". Without it, from 3 and count 2 give "3" and "4".
std::vector<std::string> RepeatedValues(const XmlElement& repeat, const Scope& scope) {
  if (repeat.Find("each")) return Reflection::ListItems(Value(repeat, "each", scope), false, nullptr);
  const std::optional<int> from = Str::ParseInt(Value(repeat, "from", scope, "0"));
  const std::optional<int> count = Str::ParseInt(Value(repeat, "count", scope));
  if (!from || !count) Report(repeat.place, "Repeat needs \"each\", or whole numbers for \"count\" and \"from\"");
  std::vector<std::string> values;
  // Comparing with an empty count is false, so a count that is missing or is no number gives no
  // passes.
  for (int i = 0; from && i < count; ++i) values.push_back(std::to_string(*from + i));
  return values;
}

/// Visits the children that their conditions keep, with every Repeat and Group unrolled.
template <class Visit>
void ForEachChild(const XmlElement& parent, const Scope& scope, const Visit& visit) {
  for (const XmlElement& element : parent.children) {
    // Tested before the element is unrolled, so the condition on a Repeat cannot use the Repeat's
    // own variable.
    if (!IsWanted(element, scope)) continue;
    if (element.name == "Repeat") {
      int index = 0;
      for (std::string& value : RepeatedValues(element, scope)) {
        // Each pass works on its own copy, so nothing set in one pass reaches the next, nor the
        // elements after the Repeat.
        Scope inner = scope;
        if (element.Find("index")) inner.parameters.Set(element.Get("index"), std::to_string(index++));
        inner.parameters.Set(element.Get("as", "i"), std::move(value));
        ForEachChild(element, inner, visit);
      }
    } else if (element.name == "Group") {
      // The attributes of a Group become parameters for what is inside it. They are read in order
      // against the growing scope, so a later one can use an earlier one.
      Scope inner = scope;
      for (const Attribute& attribute : element.attributes)
        inner.parameters.Set(attribute.name, Value(attribute, inner));
      ForEachChild(element, inner, visit);
    } else {
      // The visitor gets the scope in force here. It must use this one and not the scope it
      // started from, or the variables of enclosing Repeats and Groups are lost.
      visit(element, scope);
    }
  }
}

// Each word sets one axis, in either order: "top left" gives (-1, 1). "center" sets nothing.
Vec2 ReadSide(std::string_view text) {
  Vec2 side;
  for (const std::string& word : Str::Words(text)) {
    if (word == "left" || word == "right") {
      side.x = word == "left" ? -1 : 1;
    } else if (word == "bottom" || word == "top") {
      side.y = word == "bottom" ? -1 : 1;
    } else if (word != "center") {
      throw ContentError(fmt::format("\"{}\" is not left, right, top, bottom or center", word));
    }
  }
  return side;
}

void SetProperty(Blueprint& object, std::string_view name, const std::string& value) {
  if (name == "name") {
    object.name = value;
  } else if (name == "pos") {
    ReadValue(object.position, value);
  } else if (name == "rot") {
    ReadValue(object.rotation, value);
  } else if (name == "scale") {
    // Two numbers scale the plane only: "2 3" is read as "2 3 1".
    ReadValue(object.scale, Str::Words(value).size() == 2 ? value + " 1" : value);
  } else if (name == "size") {
    Reflection::Read(object.size, value, nullptr);
  } else if (name == "active") {
    object.active = Parameters::IsTrue(value);
  } else if (name == "tag") {
    object.tag = value;
  } else if (name == "layer") {
    object.layer = Layers::Index(value);
  } else if (object.kind == Kind::object) {
    // The properties after this test belong to layouts alone, so "gap" or "columns" on a plain
    // object ends here. Apply catches the error and logs it with the attribute's place.
    throw ContentError(fmt::format("\"{}\" is neither a parameter nor something that an object has", name));
  } else if (name == "gap") {
    ReadValue(object.gap, value);
  } else if (name == "align") {
    object.align = ReadSide(value);
  } else if (name == "anchor") {
    object.anchor = ReadSide(value);
  } else if (name == "columns") {
    ReadValue(object.columns, value);
  } else if (name == "cell") {
    Reflection::Read(object.cell, value, nullptr);
  } else {
    throw ContentError(fmt::format("a layout has no \"{}\"", name));
  }
}

// Catches for each attribute separately, so one mistake does not cost the object its other
// attributes.
void Apply(Blueprint& object, const Attribute& attribute, const Scope& scope) {
  try {
    if (!IsCondition(attribute)) SetProperty(object, attribute.name, Value(attribute, scope));
  } catch (const ContentError& problem) {
    Report(attribute.place, problem.what());
  }
}

/// A component, or one of its records, with every brace worked out.
XmlElement Resolve(const XmlElement& element, const Scope& scope) {
  XmlElement resolved{.name = element.name, .place = element.place};
  for (const Attribute& attribute : element.attributes) {
    // These steer the reading and are no fields of the component: ForEachChild has already tested
    // the conditions, and AddComponent looks at "add" itself.
    if (IsCondition(attribute) || attribute.name == "add") continue;
    const std::optional<SourcePlace> origin = Origin(attribute, scope);
    // A handed-down value also moves the place of the whole component to where it was given. Once
    // that lies in another file, later values leave it alone.
    if (origin && resolved.place.file == element.place.file) resolved.place = *origin;
    resolved.attributes.push_back({attribute.name, Value(attribute, scope), origin.value_or(attribute.place)});
  }
  ForEachChild(element, scope, [&](const XmlElement& child, const Scope& inner) {
    resolved.children.push_back(Resolve(child, inner));
  });
  return resolved;
}

// Outside an amendment the component is simply appended, so an object can have two of one class.
// In an amendment the first one of that name is changed, unless "add" asks for another.
void AddComponent(Destination to, const XmlElement& element, const Scope& scope) {
  XmlElement component = Resolve(element, scope);
  const auto existing = std::ranges::find(to.object.components, element.name, &XmlElement::name);
  if (!to.amending || existing == to.object.components.end() || Parameters::IsTrue(Value(element, "add", scope))) {
    to.object.components.push_back(std::move(component));
    return;
  }
  // Given attributes replace those of the same name and the others stay: speed 2 and range 5,
  // amended with speed 3, become range 5 and speed 3. Records are added to the old ones, not
  // exchanged for them.
  for (Attribute& attribute : component.attributes) {
    std::erase_if(existing->attributes, [&](const Attribute& old) { return old.name == attribute.name; });
    existing->attributes.push_back(std::move(attribute));
  }
  for (XmlElement& record : component.children) existing->children.push_back(std::move(record));
}

// The kind is tested too, because the root of a template carries the same number without being the
// slot.
bool IsSlot(const Blueprint& object, int slot) { return object.kind == Kind::slot && object.slot == slot; }

// Searches depth first and returns the slot's parent, since it is the parent's list that takes new
// children. The pointer holds only until a list on the way to it changes.
Blueprint* SlotHolder(Blueprint& object, int slot) {
  for (Blueprint& child : object.children) {
    if (IsSlot(child, slot)) return &object;
    if (Blueprint* holder = SlotHolder(child, slot)) return holder;
  }
  return nullptr;
}

// The path starts below the given object, whose own name is not part of it. Where siblings share a
// name, the first is taken.
Blueprint* Descend(Blueprint& from, std::string_view path) {
  Blueprint* at = &from;
  for (const std::string& step : Str::Words(path, "/")) {
    const auto child = std::ranges::find(at->children, step, &Blueprint::name);
    if (child == at->children.end()) return nullptr;
    at = &*child;
  }
  return at;
}

void ReadChildren(Destination to, const XmlElement& parent, const Scope& scope);

/// Applies what is written inside a Use or an At to the object that a template gave.
void Amend(Blueprint& object, const XmlElement& element, const Scope& scope) {
  std::vector<Blueprint> added;
  ReadChildren({object, added, true}, element, scope);
  if (added.empty()) return;
  // Looked up only after the reading, because an At in there may have grown the lists and moved
  // the objects in them.
  Blueprint* holder = SlotHolder(object, object.slot);
  std::vector<Blueprint>& siblings = holder ? holder->children : object.children;
  const auto place = std::ranges::find_if(siblings, [&](const Blueprint& each) { return IsSlot(each, object.slot); });
  // New children go before the slot, which stays, so a later amendment adds after them. Without a
  // slot the place is the end of the list.
  siblings.insert(place, std::move_iterator(added.begin()), std::move_iterator(added.end()));
}

void AmendAt(Blueprint& root, const XmlElement& at, const Scope& scope) {
  const std::string path = Value(at, "path", scope);
  Blueprint* object = Descend(root, path);
  if (!object) return Report(at.place, fmt::format("the template has no object \"{}\"", path));
  for (const Attribute& attribute : at.attributes) {
    if (attribute.name != "path") Apply(*object, attribute, scope);
  }
  // An At inside this one therefore starts its path from this object.
  Amend(*object, at, scope);
}

/// `use` is the element that places it; a template loaded by itself has an empty one.
Blueprint Place(std::string_view path, const XmlElement& use, const Scope& outer) {
  // Every placement takes a new number, so two copies of one template never fill each other's
  // slots.
  static int lastSlot = 0;
  const std::string fileName = Blueprint::TemplateFile(path);
  if (!Content::Exists(fileName))
    throw ContentError(use.place, fmt::format("the content file {} is missing", fileName));
  if (outer.depth > kMaxTemplateDepth) throw ContentError(use.place, fmt::format("{} places itself", path));
  const XmlElement& file = Content::Xml(fileName);
  // A file that starts with anything but Template is read as a template without parameters that
  // holds this one element.
  const XmlElement wrapped = file.name == "Template" ? XmlElement() : XmlElement{.children = {file}};
  const XmlElement& definition = file.name == "Template" ? file : wrapped;

  Scope scope{.slot = ++lastSlot, .depth = outer.depth + 1};
  for (const Attribute& parameter : definition.attributes) {
    const Attribute* given = use.Find(parameter.name);
    // A given value is worked out in the scope of the placing element, a default in the template's
    // own, where it can use the parameters declared before it.
    scope.parameters.Set(parameter.name, given ? Value(*given, outer) : Value(parameter, scope));
    // A value passed down through several templates keeps the place where it was first written.
    if (given) scope.origins[parameter.name] = Origin(*given, outer).value_or(given->place);
  }
  Blueprint top;
  ReadChildren({top, top.children}, definition, scope);
  if (top.children.size() != 1 || !top.components.empty())
    throw ContentError(file.place, "a template holds one object");

  Blueprint root = std::move(top.children.front());
  // Without a slot of its own, a root that is itself a placed template keeps the inner template's
  // number, so further children go to that inner slot.
  if (SlotHolder(root, scope.slot)) root.slot = scope.slot;
  // A root that is itself a placed template carries that one's file name unless it says otherwise.
  const bool namesItself =
      std::ranges::any_of(definition.children, [](const XmlElement& each) { return each.Find("name"); });
  if (!namesItself || root.name.empty()) root.name = std::filesystem::path(*Content::Locate(fileName)).stem();
  for (const Attribute& attribute : use.attributes) {
    // Attributes that the template declares were used up as parameters, and the rest set
    // properties of the root. "name" does both when it is declared.
    const bool forObject = attribute.name == "name" || !definition.Find(attribute.name);
    if (forObject && attribute.name != "template") Apply(root, attribute, outer);
  }
  Amend(root, use, outer);
  return root;
}

void Include(Destination to, const XmlElement& include, const Scope& scope) {
  constexpr std::string_view kFolder = "templates/", kExtension = ".xml";
  for (const std::string& file : Content::List(std::string(kFolder) + Value(include, "folder", scope), kExtension)) {
    // "templates/ui/menu.xml" becomes "ui/menu", the form that Place expects.
    const std::string path = file.substr(kFolder.size(), file.size() - kFolder.size() - kExtension.size());
    to.children.push_back(Place(path, {.place = include.place}, scope));
  }
}

std::optional<Kind> KindOf(std::string_view element) {
  if (element == "Object") return Kind::object;
  if (element == "Row") return Kind::row;
  if (element == "Column") return Kind::column;
  if (element == "Grid") return Kind::grid;
  if (element == "Space") return Kind::space;
  return std::nullopt;
}

void ReadChildren(Destination to, const XmlElement& parent, const Scope& outer) {
  ForEachChild(parent, outer, [&](const XmlElement& element, const Scope& scope) {
    if (const std::optional<Kind> kind = KindOf(element.name)) {
      Blueprint object{.kind = *kind};
      for (const Attribute& attribute : element.attributes) Apply(object, attribute, scope);
      // The object is completed as a local and moved into the list afterwards, so growing the list
      // cannot invalidate the references used here.
      ReadChildren({object, object.children}, element, scope);
      to.children.push_back(std::move(object));
    } else if (element.name == "Use") {
      to.children.push_back(Place(Value(element, "template", scope), element, scope));
    } else if (element.name == "Include") {
      Include(to, element, scope);
    } else if (element.name == "Slot") {
      // The marker stays in the tree. It never gets a size, so a layout leaves it out and it takes
      // no room.
      to.children.push_back({.kind = Kind::slot, .slot = scope.slot});
    } else if (element.name == "At") {
      // Finds only what is already in the tree. Children added by the same Use or At are still in
      // the separate list and cannot be reached by a path.
      AmendAt(to.object, element, scope);
    } else {
      AddComponent(to, element, scope);
    }
  });
}

}  // namespace

std::string Blueprint::TemplateFile(std::string_view path) { return fmt::format("templates/{}.xml", path); }

const Blueprint& Blueprint::OfScene(std::string_view file) {
  static std::map<std::string, Blueprint> known;
  // Spellings that differ only in case share one entry. References to entries stay valid, because
  // a map does not move them when it grows and none is removed here.
  const std::string key = Str::ToLower(file);
  if (!known.contains(key)) known.emplace(key, OfScene(Content::Xml(file)));
  return known.at(key);
}

Blueprint Blueprint::OfScene(const XmlElement& scene) {
  Blueprint top;
  ReadChildren({top, top.children}, scene, {.slot = -1});
  for (const XmlElement& stray : top.components) Report(stray.place, stray.name + " belongs inside an object");
  top.LayOut();
  return top;
}

Blueprint Blueprint::OfTemplate(std::string_view path) {
  // With no placing element, every parameter takes its default.
  Blueprint root = Place(path, {}, {});
  root.LayOut();
  return root;
}
