/*
 * Keeps a registry of classes with their fields and messages, and uses it to fill instances from
 * XML and to copy them field by field. Register only notes a class; its members are described when
 * Of or FindComponent first asks for it, and its bases are described along the way. Read finds
 * each field by name and passes its address to the field type's functions, which come back to the
 * ReadValue overloads here for the basic types. Bad content throws ContentError, while asking for
 * an unregistered type is a logic_error.
 */
#include "engine/scene/Reflection.h"

#include <cxxabi.h>
#include <fmt/core.h>

#include <charconv>
#include <typeindex>
#include <unordered_map>
#include <utility>

#include "engine/core/Content.h"
#include "engine/core/Immortal.h"
#include "engine/core/Str.h"
#include "engine/scene/Templates.h"

namespace {

/// Classes are described on first use, when every base class has had its turn to register.
struct Registered {
  ClassInfo info;
  void (*describe)(ClassInfo&) = nullptr;

  const ClassInfo& Described() {
    // The pointer is cleared before the call, so a class is described only once.
    if (describe) std::exchange(describe, nullptr)(info);
    return info;
  }
};

struct Registry {
  std::unordered_map<std::type_index, Registered> byType;
  // The keys view the names inside `byType`, and the values point there too. That holds because an
  // unordered_map does not move its elements, even when it grows.
  std::unordered_map<std::string_view, Registered*> componentsByName;
};

Registry& TheRegistry() {
  // Built on first use, as Register runs while static objects are being initialised, in no fixed
  // order between source files.
  static Immortal<Registry> registry;
  return *registry;
}

template <class Value>
std::vector<float> Numbers(std::string_view text, size_t fewest, size_t most) {
  std::vector<float> numbers;
  for (const std::string& word : Str::Words(text)) {
    const std::optional<float> number = Str::ParseFloat(word);
    if (!number) Reflection::Refuse(text, typeid(Value));
    numbers.push_back(*number);
  }
  if (numbers.size() < fewest || numbers.size() > most) Reflection::Refuse(text, typeid(Value));
  return numbers;
}

std::optional<Color> NamedOrHexColor(std::string_view word) {
  if (!word.starts_with('#')) return Content::PaletteColor(word);
  uint32_t bits = 0;
  const char* end = word.data() + word.size();
  // Everything after "#" must be hexadecimal digits; the length then tells the form. In
  // "#ff800080" the last byte, 128, becomes the alpha 128 / 255, about 0.5, and the rest is
  // shifted down.
  if (std::from_chars(word.data() + 1, end, bits, 16).ptr != end) return std::nullopt;
  if (word.size() == 7) return Hex(bits);
  if (word.size() == 9) return Hex(bits >> 8, float(bits & 255) / 255);
  return std::nullopt;
}

// Without an owner, as in a table, only "@" paths can be found. Throws instead of returning null.
Object* FindObject(std::string_view path, Object* owner) {
  Object* found = nullptr;
  if (path.starts_with('@')) {
    found = Templates::Load(path.substr(1));
  } else if (owner) {
    found = owner->Find(path);
  }
  if (!found) throw ContentError(fmt::format("there is no object \"{}\"", path));
  return found;
}

void* Address(void* instance, const FieldInfo& field) { return static_cast<char*>(instance) + field.offset; }

template <class Member>
const Member* FindNamed(const std::vector<Member>& members, std::string_view name) {
  // From the back, so that a class's own member hides the one it inherited.
  const auto found =
      std::find_if(members.rbegin(), members.rend(), [&](const Member& each) { return each.name == name; });
  return found == members.rend() ? nullptr : &*found;
}

}  // namespace

bool ClassInfo::Register(const std::type_info& type, const char* name, std::unique_ptr<Component> (*create)(),
                         void (*describe)(ClassInfo&)) {
  const std::string_view qualified = name;
  Registered& entry = TheRegistry().byType[type];
  // "sea::Beacon" becomes "Beacon". Without a colon rfind gives npos, and npos + 1 is 0, which
  // keeps the whole name.
  entry = {{.name = std::string(qualified.substr(qualified.rfind(':') + 1)), .create = create}, describe};
  // A record has no `create` and so cannot be found by name.
  if (create) TheRegistry().componentsByName[entry.info.name] = &entry;
  return true;
}

const ClassInfo& ClassInfo::Of(const std::type_info& type) {
  const auto found = TheRegistry().byType.find(type);
  if (found != TheRegistry().byType.end()) return found->second.Described();
  throw std::logic_error(Reflection::TypeName(type) + " lacks its COMPONENT or RECORD line");
}

const ClassInfo* ClassInfo::FindComponent(std::string_view name) {
  const auto found = TheRegistry().componentsByName.find(name);
  return found == TheRegistry().componentsByName.end() ? nullptr : &found->second->Described();
}

void ClassInfo::AddField(const char* fieldName, std::ptrdiff_t offset, const FieldType& type) {
  fields.push_back({fieldName, offset, &type});
}

void ClassInfo::AddMessage(const MessageInfo& message) { messages.push_back(message); }

void ClassInfo::Inherit(const std::type_info& base) {
  const ClassInfo& inherited = Of(base);
  // Inherited members go in front, where FindNamed reaches them last, whether BASE stands before
  // or after FIELDS. Their offsets are taken over unchanged, which is right only for a base that
  // starts at the same address as the class.
  fields.insert(fields.begin(), inherited.fields.begin(), inherited.fields.end());
  messages.insert(messages.begin(), inherited.messages.begin(), inherited.messages.end());
}

const FieldInfo* ClassInfo::FindField(std::string_view fieldName) const { return FindNamed(fields, fieldName); }
const MessageInfo* ClassInfo::FindMessage(std::string_view messageName) const {
  return FindNamed(messages, messageName);
}

void ClassInfo::Read(void* instance, const XmlElement& element, Object* owner) const {
  // Problems are gathered so that one call reports them all. Fields that could be read stay set
  // even when this throws.
  std::vector<std::string> problems;
  const auto field = [&](std::string_view fieldName, SourcePlace place) {
    const FieldInfo* found = FindField(fieldName);
    if (!found) problems.push_back(fmt::format("{}: {} has no field \"{}\"", place.ToString(), name, fieldName));
    return found;
  };
  for (const XmlElement::Attribute& attribute : element.attributes) {
    try {
      if (const FieldInfo* to = field(attribute.name, attribute.place)) {
        to->type->read(Address(instance, *to), attribute.value, owner);
      }
    } catch (const ContentError& problem) {
      problems.push_back(
          fmt::format("{}: {}.{}: {}", attribute.place.ToString(), name, attribute.name, problem.what()));
    }
  }
  // Children come after the attributes and in document order, which becomes the order of a vector
  // of records.
  for (const XmlElement& child : element.children) {
    try {
      if (const FieldInfo* to = field(child.name, child.place))
        to->type->readElement(Address(instance, *to), child, owner);
    } catch (const ContentError& problem) {
      // No place is put in front, since a nested Read has already given one to each of its own
      // lines.
      problems.emplace_back(problem.what());
    }
  }
  if (!problems.empty()) throw ContentError(Str::Join(problems, "\n"));
}

void ClassInfo::Copy(void* to, const void* from, const CopyMap& map) const {
  for (const FieldInfo& field : fields) {
    field.type->copy(Address(to, field), static_cast<const char*>(from) + field.offset, map);
  }
}

void ReadValue(bool& value, std::string_view text, Object*) {
  value = text == "true" || text == "1";
  if (!value && text != "false" && text != "0") Reflection::Refuse(text, typeid(bool));
}

void ReadValue(int& value, std::string_view text, Object*) {
  const std::optional<int> number = Str::ParseInt(text);
  if (!number) Reflection::Refuse(text, typeid(int));
  value = *number;
}

void ReadValue(float& value, std::string_view text, Object*) { value = Numbers<float>(text, 1, 1)[0]; }
void ReadValue(std::string& value, std::string_view text, Object*) { value = Str::Replace(text, "\\n", "\n"); }

void ReadValue(Vec2& value, std::string_view text, Object*) {
  const std::vector<float> numbers = Numbers<Vec2>(text, 1, 2);
  // With one number, front and back are the same: "3" gives (3, 3).
  value = {numbers.front(), numbers.back()};
}

void ReadValue(Vec3& value, std::string_view text, Object*) {
  std::vector<float> numbers = Numbers<Vec3>(text, 1, 3);
  // "2" gives (2, 2, 2), but "1 2" gives (1, 2, 0).
  numbers.resize(3, numbers.size() == 1 ? numbers[0] : 0);
  value = {numbers[0], numbers[1], numbers[2]};
}

void ReadValue(Vec4& value, std::string_view text, Object*) {
  const std::vector<std::string> words = Str::Words(text);
  // Three or four words are numbers, with 1 for a missing fourth. Fewer are a colour and perhaps
  // its alpha: "#ff0000 0.5" is red with the alpha 0.5.
  if (words.size() > 2) {
    std::vector<float> numbers = Numbers<Vec4>(text, 3, 4);
    numbers.resize(4, 1);
    value = {numbers[0], numbers[1], numbers[2], numbers[3]};
    return;
  }
  const std::optional<Color> color = words.empty() ? std::nullopt : NamedOrHexColor(words[0]);
  if (!color) throw ContentError(fmt::format("\"{}\" is not a colour", text));
  value = *color;
  if (words.size() == 2) ReadValue(value.a, words[1]);
}

void ReadValue(Quat& value, std::string_view text, Object*) {
  Vec3 angles;
  // Read as a Vec3, so a single number fills all three angles.
  ReadValue(angles, text);
  value = Euler(angles);
}

void ReadValue(Rect& value, std::string_view text, Object*) {
  const std::vector<float> numbers = Numbers<Rect>(text, 4, 4);
  value = {numbers[0], numbers[1], numbers[2], numbers[3]};
}

void ReadValue(Ref<Object>& value, std::string_view text, Object* owner) {
  value = text.empty() ? nullptr : FindObject(text, owner);
}

void Reflection::Refuse(std::string_view text, const std::type_info& wanted) {
  throw ContentError(fmt::format("\"{}\" gives no {}", text, TypeName(wanted)));
}

std::vector<std::string> Reflection::ListItems(std::string_view text, bool numbers, Object* owner) {
  if (numbers) return Str::Words(text, ", \t\r\n");
  std::vector<std::string> items;
  if (Str::Trim(text).empty()) return items;
  for (const std::string& piece : Str::Split(text, ',')) {
    const std::string item = Str::Trim(piece);
    // Without an owner there is nothing to look in, so a star stays in the list as written.
    if (!owner || (item != "*" && !item.ends_with("/*"))) {
      items.push_back(item);
      continue;
    }
    const std::string folder = item.substr(0, item.size() - 1);
    for (int i = 0; i < FindObject(folder, owner)->ChildCount(); ++i) items.push_back(fmt::format("{}[{}]", folder, i));
  }
  return items;
}

std::string Reflection::TypeName(const std::type_info& type) {
  if (type == typeid(Vec2) || type == typeid(Vec3) || type == typeid(Vec4)) return "vector";
  // The readable name is allocated with malloc, hence std::free. Null means that it could not be
  // made, and the raw name serves instead.
  const std::unique_ptr<char, void (*)(void*)> readable(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                        std::free);
  return readable ? readable.get() : type.name();
}

const std::vector<XmlElement>& TableRows(std::string_view name) {
  return Content::Xml(fmt::format("tables/{}.xml", name)).children;
}
