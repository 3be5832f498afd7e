#pragma once

#include "engine/Engine.h"

namespace TMGquest {

ENUM(PropertyType, typeBool, typeInt, typeFloat, typeString, typeEnum, typeItemPrefix);

/// One setting of a quest. Its value stays text; a reader of the wrong type logs an error and answers with nothing.
class ItemProperty {
public:
  std::string id;
  PropertyType type = PropertyType::typeBool;
  std::string value;
  SourcePlace place;

  void LoadXml(const XmlElement& element);

  bool BoolValue() const;
  int IntValue() const;
  float FloatValue() const;
  std::string StringValue() const;
  /// Takes a member's name or any number.
  template <NamedEnum E>
  E EnumValue() const {
    if (!Accepts("EnumValue", type == PropertyType::typeEnum)) return {};
    const std::optional<int> number = Str::ParseInt(value);
    return number ? E(*number) : ParseEnum<E>(value).value_or(E{});
  }

private:
  bool Accepts(std::string_view reader, bool typeSuits) const;
};

/// The text of an element together with that of the elements inside it.
std::string InnerText(const XmlElement& element);

}  // namespace TMGquest
