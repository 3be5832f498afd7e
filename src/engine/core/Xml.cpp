/*
 * Parses XML with pugixml and copies the result into plain XmlElement values that no longer need
 * the parser or its text. Convert walks the tree in document order, and a LineCounter goes along
 * with it, turning each byte offset into a line in a single pass over the text. Faults in the
 * syntax and excessive nesting both end in a ContentError that names the file and line.
 */
#include "engine/core/Xml.h"

#include <fmt/core.h>

#include <algorithm>
#include <mutex>
#include <pugixml.hpp>
#include <set>

#include "engine/core/Immortal.h"

namespace {

/// Deeper nesting is refused, so that a hostile text cannot overflow the stack.
constexpr int kMaxDepth = 200;

// Each file name is kept once. A set never moves its elements as it grows, so the pointers handed
// out earlier stay good; the lock lets several threads parse at once.
const char* Intern(std::string_view fileName) {
  static std::mutex mutex;
  static Immortal<std::set<std::string>> names;
  const std::scoped_lock lock(mutex);
  return names->emplace(fileName).first->c_str();
}

/// Turns byte offsets into places; they must be asked for in rising order.
class LineCounter {
public:
  LineCounter(std::string_view text, std::string_view fileName) : rest(text), place{Intern(fileName), 1} {}

  SourcePlace At(std::ptrdiff_t offset) {
    // Counts only the newlines since the last call. An offset behind the current position gives an
    // empty stretch and so repeats the current line.
    const std::string_view passed = rest.substr(0, std::max<std::ptrdiff_t>(offset - position, 0));
    place.line += int(std::count(passed.begin(), passed.end(), '\n'));
    rest.remove_prefix(passed.size());
    position += passed.size();
    return place;
  }

private:
  std::string_view rest;
  std::ptrdiff_t position = 0;
  SourcePlace place;
};

XmlElement Convert(pugi::xml_node node, LineCounter& lines, int depth) {
  XmlElement element{.name = node.name(), .place = lines.At(node.offset_debug())};
  // The root has depth 0, so 201 levels pass and the next one is refused before the recursion goes
  // further.
  if (depth > kMaxDepth) throw ContentError(element.place, "elements are nested too deeply");
  // Attributes come before children, as they do in the file; the other way round the counter would
  // already be past them.
  for (pugi::xml_attribute attribute : node.attributes()) {
    // Names point into the parser's copy of the text, so their distance is their distance in the file.
    const SourcePlace place = lines.At(node.offset_debug() + (attribute.name() - node.name()));
    element.attributes.push_back({attribute.name(), attribute.value(), place});
  }
  for (pugi::xml_node child : node.children()) {
    if (child.type() == pugi::node_element) {
      element.children.push_back(Convert(child, lines, depth + 1));
    } else {
      // The default options drop comments and processing instructions, so this is text or CDATA.
      // The pieces on both sides of a child are run together: "x<b/>y" gives "xy".
      element.text += child.value();
    }
  }
  return element;
}

}  // namespace

std::string SourcePlace::ToString() const { return fmt::format("{}:{}", file, line); }

ContentError::ContentError(SourcePlace place, std::string_view problem)
    : std::runtime_error(fmt::format("{}: {}", place.ToString(), problem)) {}

XmlElement XmlElement::Parse(std::string_view xml, std::string_view fileName) {
  LineCounter lines(xml, fileName);
  pugi::xml_document document;
  const pugi::xml_parse_result result =
      document.load_buffer(xml.data(), xml.size(), pugi::parse_default, pugi::encoding_utf8);
  if (!result) throw ContentError(lines.At(result.offset), result.description());
  return Convert(document.document_element(), lines, 0);
}

const XmlElement::Attribute* XmlElement::Find(std::string_view attribute) const {
  const auto found = std::ranges::find(attributes, attribute, &Attribute::name);
  return found == attributes.end() ? nullptr : &*found;
}

std::string XmlElement::Get(std::string_view attribute, std::string_view fallback) const {
  const Attribute* found = Find(attribute);
  return found ? found->value : std::string(fallback);
}
