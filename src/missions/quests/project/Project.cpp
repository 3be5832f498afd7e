/*
 * Turns quest XML into a tree of items, and writes enumerations out as XML in the same item and
 * property form. Load fetches the text and leaves the parsing to LoadText, which replaces the
 * tree. On the other path DumpEnum sorts the members, and Helper_DumpEnumToTemplateXml lays them
 * out through a TemplateWriter. The header opens the project element and the footer closes it, so
 * the enumerations belong between the two.
 */
#include "missions/quests/project/Project.h"

namespace TMGquest {

namespace {

/// Writes elements one to a line, each level two blanks deeper.
class TemplateWriter {
public:
  std::string text;

  // The empty text is padded to twice the depth, so depth 1 gives two blanks and depth 3 gives
  // six.
  void Line(std::string_view line) { text += fmt::format("{:{}}{}\n", "", depth * 2, line); }

  void OpenItem(std::string_view id, std::string_view name) {
    Open("item");
    Leaf("template_id", id);
    Leaf("name", name);
  }

  void CloseItem() { Close("item"); }

  void Property(std::string_view id, PropertyType type, std::string_view value) {
    Open("property");
    Leaf("template_id", id);
    Leaf("template_type", EnumName(type));
    Leaf("value", value);
    Close("property");
  }

private:
  void Leaf(std::string_view tag, std::string_view value) { Line(fmt::format("<{0}>{1}</{0}>", tag, value)); }

  void Open(std::string_view tag) {
    Line(fmt::format("<{}>", tag));
    ++depth;
  }

  void Close(std::string_view tag) {
    --depth;
    Line(fmt::format("</{}>", tag));
  }

  // Starts at 1 because the lines stand inside the project element that the header opens.
  int depth = 1;
};

}  // namespace

bool Project::Load(std::string_view projectPath) {
  const std::optional<std::string> text = Content::TextResource(projectPath);
  // A missing resource stops here, before LoadText, and the old tree stays.
  return text && LoadText(*text, fmt::format("content/text/{}.xml", projectPath));
}

bool Project::LoadText(std::string_view text, std::string_view fileName) {
  // Pointers into the old tree are dead from here on. Children are added only after the whole text
  // has parsed, so a malformed one leaves an empty root and not half a tree.
  root = std::make_unique<ProjectItem>();
  try {
    const XmlElement document = XmlElement::Parse(text, fileName);
    for (const XmlElement& element : document.children) {
      // Other elements at this level, such as template_file, are passed over.
      if (element.name == "item") root->AddChild(element);
    }
    return true;
  } catch (const ContentError& problem) {
    Log::Warning("{}", problem.what());
    return false;
  }
}

std::string Project::Helper_DumpTemplateXmlHeader() {
  return "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<project>\n<template_file>#TEMPLATE#</template_file>\n";
}

std::string Project::Helper_DumpEnumToTemplateXml(std::string_view id, std::string_view name, bool idIsValue,
                                                  const std::vector<std::string>& valuesIDs,
                                                  const std::vector<std::string>& valuesNames,
                                                  const std::vector<int>& values) {
  using enum PropertyType;
  TemplateWriter out;
  out.Line(fmt::format("<!-- {} -->", id));
  out.OpenItem("EnumValues", fmt::format("enum {}", name));
  out.Property("id", typeString, id);
  out.Property("name", typeString, name);
  out.Property("idIsValue", typeBool, idIsValue ? "1" : "0");
  // valuesIDs sets the count; at() throws std::out_of_range if either of the other lists is
  // shorter.
  for (size_t i = 0; i < valuesIDs.size(); ++i) {
    out.OpenItem("EnumValue", valuesNames.at(i));
    out.Property("id", typeString, valuesIDs[i]);
    out.Property("name", typeString, valuesNames[i]);
    out.Property("value", typeInt, std::to_string(values.at(i)));
    out.CloseItem();
  }
  out.CloseItem();
  return out.text;
}

std::string Project::DumpEnum(std::string_view id, std::string_view name, bool idIsValue,
                              std::vector<EnumTable::Entry> members) {
  // Stable, so members that share a value keep the order they came in.
  std::ranges::stable_sort(members, {}, &EnumTable::Entry::value);
  std::vector<std::string> names;
  std::vector<int> values;
  for (const EnumTable::Entry& member : members) {
    names.push_back(member.name);
    values.push_back(member.value);
  }
  return Helper_DumpEnumToTemplateXml(id, name, idIsValue, names, names, values);
}

}  // namespace TMGquest
