#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>

/// The argument of a message by name: a view of the sender's value, good for the one call.
///
/// A receiver without a parameter ignores it. Enumerations travel as integers, an integer serves as a
/// float, and a text serves as any number, flag or enumeration that it spells, so that content can
/// give a button its argument. Anything else must have the parameter's very type; a receiver that
/// takes it by reference can fill it in.
class Argument {
public:
  Argument() = default;
  Argument(const Argument&) = delete;

  template <class T>
  Argument(T&& source) {
    using Plain = std::remove_cvref_t<T>;
    if constexpr (std::is_convertible_v<T, std::string_view>) {
      text = source;
      Point(text);
    } else if constexpr (std::is_enum_v<Plain>) {
      number = int(source);
      Point(number);
    } else {
      Point(const_cast<Plain&>(source));
    }
  }

  /// The value, if it has exactly this type.
  template <class T>
  T* As() const {
    return type && *type == typeid(T) ? static_cast<T*>(value) : nullptr;
  }

private:
  template <class T>
  void Point(T& target) {
    type = &typeid(T);
    value = &target;
  }

  const std::type_info* type = nullptr;
  void* value = nullptr;
  std::string_view text;
  int number = 0;
};
