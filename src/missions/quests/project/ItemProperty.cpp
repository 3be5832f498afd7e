/*
 * Reads one quest setting out of XML and answers it as a bool, int, float or text. LoadXml keeps
 * the value as raw text, and parsing waits until a reader is called. A reader first asks Accepts
 * whether the declared type suits it; after a refusal, or when the text does not parse, the caller
 * gets false, zero or an empty text.
 */
#include "missions/quests/project/ItemProperty.h"

namespace TMGquest {

namespace {

/// The editor writes numbers as a spreadsheet would: "1,200.5", "(3)" or "3-", perhaps with a currency sign.
std::optional<float> ParseLooseFloat(std::string_view written) {
  std::string text = Str::Trim(Str::Replace(Str::Replace(written, ",", ""), "¤", ""));
  // Brackets or a trailing sign turn into a leading sign: "(3)" and "3-" both end as "-3".
  if (text.starts_with('(') && text.ends_with(')')) {
    text = "-" + Str::Trim(text.substr(1, text.size() - 2));
  } else if (text.ends_with('-') || text.ends_with('+')) {
    text = text.back() + text.substr(0, text.size() - 1);
  }
  return Str::ParseFloat(text);
}

}  // namespace

std::string InnerText(const XmlElement& element) {
  std::string text = element.text;
  for (const XmlElement& child : element.children) text += InnerText(child);
  return text;
}

void ItemProperty::LoadXml(const XmlElement& element) {
  place = element.place;
  for (const XmlElement& child : element.children) {
    const std::string text = InnerText(child);
    if (child.name == "template_id") {
      id = text;
    } else if (child.name == "value") {
      value = text;
    } else if (child.name == "template_type") {
      for (const PropertyType known : EnumValues<PropertyType>()) {
        // A type name that matches no member leaves the type as it was, typeBool for a new
        // property.
        if (text == EnumName(known)) type = known;
      }
    }
  }
}

bool ItemProperty::Accepts(std::string_view reader, bool typeSuits) const {
  if (!typeSuits) Log::Error("ItemProperty id={} - {} - invalid type={}", id, reader, EnumName(type));
  return typeSuits;
}

bool ItemProperty::BoolValue() const {
  // Only 1 counts as true; 0, 2 and text that is no number are false.
  return Accepts("BoolValue", type == PropertyType::typeBool) && Str::ParseInt(value) == 1;
}

int ItemProperty::IntValue() const {
  using enum PropertyType;
  if (!Accepts("IntValue", type == typeInt || type == typeItemPrefix || type == typeEnum)) return 0;
  const std::optional<int> number = Str::ParseInt(value);
  // Only an enum without a number is logged here; for the other types it becomes 0 without a
  // message.
  if (!number && type == typeEnum) Log::Error("ItemProperty id={} - IntValue - invalid enum value", id);
  return number.value_or(0);
}

float ItemProperty::FloatValue() const {
  return Accepts("FloatValue", type == PropertyType::typeFloat) ? ParseLooseFloat(value).value_or(0) : 0;
}

std::string ItemProperty::StringValue() const {
  return Accepts("StringValue", type == PropertyType::typeString || type == PropertyType::typeEnum) ? value : "";
}

}  // namespace TMGquest
