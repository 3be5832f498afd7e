// What lets content files, deep copies and messages reach into classes by name.
//
//     COMPONENT(Beacon, FIELDS(glow, flickerSeconds), MESSAGES(Extinguish));
//     COMPONENT(Lighthouse, BASE(Beacon), FIELDS(beam));
//     RECORD(Tide, FIELDS(name, height));
//
// Each goes in the class's source file, outside any namespace. Members that are not public need
// `friend struct Describe<Beacon>;`. docs/content.md lists the field types and how they are written.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Xml.h"
#include "engine/scene/Object.h"

/// Leads from the objects and components of an original to those of its copy.
class CopyMap {
public:
  /// The counterpart, or `original` itself when it lies outside what was copied.
  virtual Referable* Counterpart(Referable* original) const = 0;

protected:
  ~CopyMap() = default;
};

/// The operations on one type of field. `owner` is where object paths start; null in a table.
struct FieldType {
  /// Throws ContentError.
  void (*read)(void* field, std::string_view text, Object* owner);
  void (*readElement)(void* field, const XmlElement& element, Object* owner);
  // `to` and `from` must both point to a field of the type that these functions were made for.
  void (*copy)(void* to, const void* from, const CopyMap& map);
};

struct FieldInfo {
  std::string_view name;
  std::ptrdiff_t offset;
  const FieldType* type;
};

// A message with its signature erased: `deliver` knows the real one and casts back to it before
// calling. MessageOf sets either `method` or `function` and leaves the other null.
struct MessageInfo {
  using Method = void (Component::*)();
  using Function = void (*)();

  std::string_view name;
  /// False when the argument does not suit the receiver.
  bool (*deliver)(const MessageInfo&, Component&, const Argument&);
  Method method;
  Function function;
};

/// A registered component or record class.
struct ClassInfo {
  /// Throws when the class was not registered.
  static const ClassInfo& Of(const std::type_info& type);
  static const ClassInfo* FindComponent(std::string_view name);
  static bool Register(const std::type_info& type, const char* name, std::unique_ptr<Component> (*create)(),
                       void (*describe)(ClassInfo&));

  void AddField(const char* fieldName, std::ptrdiff_t offset, const FieldType& type);
  void AddMessage(const MessageInfo& message);
  void Inherit(const std::type_info& base);

  const FieldInfo* FindField(std::string_view fieldName) const;
  const MessageInfo* FindMessage(std::string_view messageName) const;
  /// Sets the fields that the element's attributes and children name. Throws ContentError.
  void Read(void* instance, const XmlElement& element, Object* owner) const;
  void Copy(void* to, const void* from, const CopyMap& map) const;

  std::string name;
  std::unique_ptr<Component> (*create)() = nullptr;  ///< Null for a record.
  // Inherited fields come first. A name may occur twice, and the search from the back then finds
  // the class's own.
  std::vector<FieldInfo> fields;
  std::vector<MessageInfo> messages;
};

// Values as content writes them. All of these throw ContentError.

void ReadValue(bool& value, std::string_view text, Object* owner = nullptr);
void ReadValue(int& value, std::string_view text, Object* owner = nullptr);
void ReadValue(float& value, std::string_view text, Object* owner = nullptr);
void ReadValue(std::string& value, std::string_view text, Object* owner = nullptr);
void ReadValue(Vec2& value, std::string_view text, Object* owner = nullptr);
void ReadValue(Vec3& value, std::string_view text, Object* owner = nullptr);
void ReadValue(Vec4& value, std::string_view text, Object* owner = nullptr);
void ReadValue(Quat& value, std::string_view text, Object* owner = nullptr);
void ReadValue(Rect& value, std::string_view text, Object* owner = nullptr);
void ReadValue(Ref<Object>& value, std::string_view text, Object* owner);

namespace Reflection {

// Callers go on to use the value they have just tested, which works only because this never
// returns.
[[noreturn]] void Refuse(std::string_view text, const std::type_info& wanted);
/// The comma-separated items, with "Parent/*" spelt out as each child. Blanks also separate numbers.
std::vector<std::string> ListItems(std::string_view text, bool numbers, Object* owner);
/// The class's name as the source spells it.
std::string TypeName(const std::type_info& type);

// Empty for other types: the concepts below ask which alias exists.
template <class T>
struct Traits {};
template <class T>
struct Traits<Ref<T>> {
  using Target = T;
};
template <class T>
struct Traits<std::shared_ptr<T>> {
  using Asset = std::remove_const_t<T>;
};
template <class T>
struct Traits<std::optional<T>> {
  using Maybe = T;
};
template <class T>
struct Traits<std::vector<T>> {
  using Item = T;
};
template <class T, size_t N>
struct Traits<std::array<T, N>> {
  using Item = T;
};

template <class T>
concept Plain = requires(T& value, std::string_view text) {
  ReadValue(value, text, nullptr);
};
template <class T>
concept Parsable = requires(std::string_view text) {
  T::Parse(text).value();
};
template <class T>
concept Reference = requires {
  typename Traits<T>::Target;
};
template <class T>
concept Asset = requires {
  typename Traits<T>::Asset;
};
template <class T>
concept Optional = requires {
  typename Traits<T>::Maybe;
};
template <class T>
concept List = requires {
  typename Traits<T>::Item;
};
// Whatever class is left over. Giving a struct a ReadValue overload or a static Parse therefore
// stops it from being a record, and it is then written as an attribute.
template <class T>
concept Record = std::is_class_v<T> && !(Plain<T> || Parsable<T> || Reference<T> || Asset<T> || Optional<T> || List<T>);

template <class T>
void Read(T& value, std::string_view text, Object* owner);

template <List T>
void ReadList(T& list, std::string_view text, Object* owner) {
  using Item = typename Traits<T>::Item;
  const auto items = ListItems(text, std::is_arithmetic_v<Item> || std::is_enum_v<Item>, owner);
  // A vector takes on the count of the text. An array cannot be resized, so the next line refuses
  // a count other than its own, such as three items for an array of 2.
  if constexpr (requires { list.resize(0); }) list.resize(items.size());
  if (items.size() != list.size()) Refuse(text, typeid(T));
  for (size_t i = 0; i < items.size(); ++i) {
    Item item{};
    Read(item, items[i], owner);
    list[i] = std::move(item);
  }
}

template <class T>
void Read(T& value, std::string_view text, Object* owner) {
  // The order matters: a ReadValue overload goes before everything else, and an enum with names
  // before one written as its number.
  if constexpr (Plain<T>) {
    ReadValue(value, text, owner);
  } else if constexpr (NamedEnum<T>) {
    const std::optional<T> parsed = ParseEnum<T>(text);
    if (!parsed) Refuse(text, typeid(T));
    value = *parsed;
  } else if constexpr (std::is_enum_v<T>) {
    int number = 0;
    ReadValue(number, text);
    value = T(number);
  } else if constexpr (Parsable<T>) {
    auto parsed = T::Parse(text);
    if (!parsed) Refuse(text, typeid(T));
    value = std::move(*parsed);
  } else if constexpr (Reference<T>) {
    using Target = typename Traits<T>::Target;
    // The path names an object, and the reference goes to its Target component. Empty text gives a
    // null reference, but an object without such a component is refused. Ref<Object> itself is
    // Plain and does not get here.
    Ref<Object> holder;
    ReadValue(holder, text, owner);
    value = holder ? holder->Get<Target>() : nullptr;
    if (holder && !value) Refuse(text, typeid(Target));
  } else if constexpr (Asset<T>) {
    value = text.empty() ? nullptr : Traits<T>::Asset::Load(text);
    if (!value && !text.empty()) Refuse(text, typeid(typename Traits<T>::Asset));
  } else if constexpr (Optional<T>) {
    value.reset();
    if (!text.empty()) Read(value.emplace(), text, owner);
  } else if constexpr (List<T>) {
    ReadList(value, text, owner);
  } else {
    // A record compiles, since child elements can fill it, but as attribute text it is refused at
    // run time. Other unsupported types stop the build.
    static_assert(Record<T>, "content cannot write a field of this type");
    Refuse(text, typeid(T));
  }
}

/// A child element fills a record, or adds one to a vector of them.
template <class T>
void ReadElement(T& value, const XmlElement& element, Object* owner) {
  if constexpr (Record<T>) {
    ClassInfo::Of(typeid(T)).Read(&value, element, owner);
  } else if constexpr (Optional<T>) {
    ReadElement(value.emplace(), element, owner);
  } else if constexpr (List<T> && requires {
                         requires Record<typename T::value_type>;
                         value.emplace_back();
                       }) {
    // Each element adds one entry, so two elements named after the field give two. An array has no
    // emplace_back and falls to the error below.
    ReadElement(value.emplace_back(), element, owner);
  } else {
    throw ContentError(element.place, "\"" + element.name + "\" must be written as an attribute");
  }
}

template <class T>
void Copy(T& to, const T& from, const CopyMap& map) {
  if constexpr (Reference<T>) {
    to = static_cast<typename Traits<T>::Target*>(map.Counterpart(from.get()));
  } else {
    // In a record this also carries over fields that are not registered. References still lead
    // into the original afterwards, until the steps below redirect them.
    to = from;
    if constexpr (Record<T>) {
      ClassInfo::Of(typeid(T)).Copy(&to, &from, map);
    } else if constexpr (List<T>) {
      if constexpr (std::is_class_v<typename Traits<T>::Item>) {
        for (size_t i = 0; i < from.size(); ++i) Copy(to[i], from[i], map);
      }
    }
  }
}

// One constant for each T, with a fixed address that FieldInfo can keep. The lambdas capture
// nothing, so they become plain function pointers, and they restore T from void*.
template <class T>
inline constexpr FieldType kFieldType{
    [](void* field, std::string_view text, Object* owner) { Read(*static_cast<T*>(field), text, owner); },
    [](void* field, const XmlElement& element, Object* owner) { ReadElement(*static_cast<T*>(field), element, owner); },
    [](void* to, const void* from, const CopyMap& map) {
      Copy(*static_cast<T*>(to), *static_cast<const T*>(from), map);
    }};

/// The sender's value as a number, flag, enumeration or text, where it can serve as one.
template <class T>
std::optional<T> Convert(const Argument& argument) {
  if (T* same = argument.As<T>()) return *same;
  // A whole number also serves as a float or an enum, but a float does not serve as an int.
  if constexpr (std::is_enum_v<T> || std::is_same_v<T, float>) {
    if (int* number = argument.As<int>()) return T(*number);
  }
  auto* text = argument.As<std::string_view>();
  if (!text) return std::nullopt;
  if constexpr (std::is_same_v<T, std::string_view>) {
    return *text;
  } else {
    T value{};
    // Text is read as content would be, without an owner, and throws ContentError if it does not
    // fit. The empty result is for arguments of other types.
    Read(value, *text, nullptr);
    return value;
  }
}

// The typed half of a message: Deliver settles the argument, Call deals with the result, and
// Invoke makes the call through the pointer cast back to its own type.
template <class Result, class... Parameter>
struct Receiver {
  static_assert(sizeof...(Parameter) <= 1, "a message has at most one argument");
  using Method = Result (Component::*)(Parameter...);
  using Function = Result (*)(Parameter...);

  static Result Invoke(const MessageInfo& message, Component& target, Parameter... value) {
    if (message.function) return reinterpret_cast<Function>(message.function)(value...);
    // `target` must be of the class that the method was taken from, although its type says only
    // Component.
    return (target.*reinterpret_cast<Method>(message.method))(value...);
  }

  static bool Call(const MessageInfo& message, Component& target, Parameter... value) {
    if constexpr (std::is_same_v<Result, Task>) {
      // A coroutine's task is handed to the target; other results are dropped.
      target.StartTask(Invoke(message, target, value...));
    } else {
      Invoke(message, target, value...);
    }
    return true;
  }

  static bool Deliver(const MessageInfo& message, Component& target, [[maybe_unused]] const Argument& argument) {
    if constexpr (sizeof...(Parameter) == 0) {
      // Without a parameter the argument is ignored and the message counts as delivered.
      return Call(message, target);
    } else {
      return DeliverAs<std::remove_cvref_t<Parameter>...>(message, target, argument);
    }
  }

  template <class T>
  static bool DeliverAs(const MessageInfo& message, Component& target, const Argument& argument) {
    // Simple values and texts may be converted. Any other type must match exactly, and a null from
    // As returns false.
    if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_convertible_v<T, std::string_view>) {
      std::optional<T> value = Convert<T>(argument);
      return value && Call(message, target, *value);
    } else {
      T* value = argument.As<T>();
      return value && Call(message, target, *value);
    }
  }
};

// The method becomes a Component method before its signature is erased, because Invoke casts back
// to just that type. This compiles only for a class derived from Component.
template <class Class, class Result, class... Parameter>
MessageInfo MessageOf(const char* name, Result (Class::*method)(Parameter...)) {
  using To = Receiver<Result, Parameter...>;
  return {name, To::Deliver, reinterpret_cast<MessageInfo::Method>(static_cast<typename To::Method>(method)), nullptr};
}

template <class Class, class Result, class... Parameter>
MessageInfo MessageOf(const char* name, Result (Class::*method)(Parameter...) const) {
  return MessageOf(name, reinterpret_cast<Result (Class::*)(Parameter...)>(method));
}

// Serves static members, as &Self::method is then an ordinary function pointer. If it returns a
// Task, the target still starts it.
template <class Result, class... Parameter>
MessageInfo MessageOf(const char* name, Result (*function)(Parameter...)) {
  return {name, Receiver<Result, Parameter...>::Deliver, nullptr, reinterpret_cast<MessageInfo::Function>(function)};
}

}  // namespace Reflection

/// Reads a registered record from an element. Throws ContentError.
template <class T>
T ReadRecord(const XmlElement& element) {
  // Fields that the element leaves out keep the defaults of T. With no owner, only "@" object
  // paths can be read.
  T record{};
  Reflection::ReadElement(record, element, nullptr);
  return record;
}

/// The rows of `content/tables/<name>.xml`: one element each, under its root.
const std::vector<XmlElement>& TableRows(std::string_view name);

template <class Row>
std::vector<Row> ReadTable(std::string_view name) {
  std::vector<Row> rows;
  // Rows keep the order of the file, and the first bad one ends the reading.
  for (const XmlElement& element : TableRows(name)) rows.push_back(ReadRecord<Row>(element));
  return rows;
}

// Has no general definition: REFLECT_CLASS specialises it for each class. As a struct it can be
// made a friend and so reach private members.
template <class T>
struct Describe;

// The lambda becomes the `create` pointer, so the class needs a constructor that can be called
// without arguments.
#define COMPONENT(Class, ...) \
  REFLECT_CLASS(              \
      Class, []() -> std::unique_ptr<Component> { return std::make_unique<Class>(); }, __VA_ARGS__)
#define RECORD(Class, ...) REFLECT_CLASS(Class, nullptr, __VA_ARGS__)
// Each entry ends in a comma and void() closes the chain, so FIELDS and MESSAGES are single
// expressions that commas can join in Members.
#define FIELDS(...) (REFLECT_EACH(REFLECT_FIELD, __VA_ARGS__) void())
#define MESSAGES(...) (REFLECT_EACH(REFLECT_MESSAGE, __VA_ARGS__) void())
/// Takes over the fields and messages of a registered first base class.
#define BASE(Class) info.Inherit(typeid(Class))

// The initialiser of `registered` calls Register and passes Members along without running it. The
// specialisation must stand at global scope, where Describe is declared. Its last semicolon comes
// from the place of use.
#define REFLECT_CLASS(Class, create, ...)                                  \
  template <>                                                              \
  struct Describe<Class> {                                                 \
    using Self = Class;                                                    \
    static void Members([[maybe_unused]] ClassInfo& info) { __VA_ARGS__; } \
    static const bool registered;                                          \
  };                                                                       \
  const bool Describe<Class>::registered = ClassInfo::Register(typeid(Class), #Class, create, Members)
#define REFLECT_FIELD(field) \
  info.AddField(#field, offsetof(Self, field), Reflection::kFieldType<decltype(Self::field)>),
#define REFLECT_MESSAGE(method) info.AddMessage(Reflection::MessageOf(#method, &Self::method)),

// Applies a macro to each of up to 256 arguments: every rescan unrolls one more.
#define REFLECT_EACH(macro, ...) __VA_OPT__(REFLECT_RESCAN256(REFLECT_STEP(macro, __VA_ARGS__)))
// Handles one argument and leaves "REFLECT_AGAIN () (macro, rest)" behind, which only the next
// scan turns into another step. For the arguments a, b that gives macro(a) and then macro(b);
// __VA_OPT__ ends the chain when nothing is left.
#define REFLECT_STEP(macro, first, ...) macro(first) __VA_OPT__(REFLECT_AGAIN REFLECT_CALL(macro, __VA_ARGS__))
// The space makes this a macro without parameters that expands to (). It keeps the parentheses
// away from REFLECT_AGAIN until the present scan has passed it.
#define REFLECT_CALL ()
#define REFLECT_AGAIN() REFLECT_STEP
// Each level passes its text several times through the one below. Scans left over after the last
// argument change nothing.
#define REFLECT_RESCAN256(...) REFLECT_RESCAN64(REFLECT_RESCAN64(REFLECT_RESCAN64(__VA_ARGS__)))
#define REFLECT_RESCAN64(...) REFLECT_RESCAN16(REFLECT_RESCAN16(REFLECT_RESCAN16(REFLECT_RESCAN16(__VA_ARGS__))))
#define REFLECT_RESCAN16(...) REFLECT_RESCAN4(REFLECT_RESCAN4(REFLECT_RESCAN4(REFLECT_RESCAN4(__VA_ARGS__))))
#define REFLECT_RESCAN4(...) REFLECT_RESCAN1(REFLECT_RESCAN1(REFLECT_RESCAN1(REFLECT_RESCAN1(__VA_ARGS__))))
// Leaves the text as it is, but passing through a macro has it scanned once more.
#define REFLECT_RESCAN1(...) __VA_ARGS__
