#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// Where in the content something was written.
struct SourcePlace {
  const char* file = "";  ///< Lives as long as the process.
  int line = 0;

  /// "content/scenes/sea.xml:12"
  std::string ToString() const;
};

/// A missing or faulty content file. Its text is one sentence that names the file.
class ContentError : public std::runtime_error {
public:
  using std::runtime_error::runtime_error;
  ContentError(SourcePlace place, std::string_view problem);
};

/// An XML element and all that is inside it, as a plain value.
struct XmlElement {
  struct Attribute {
    std::string name, value;
    SourcePlace place;
  };

  /// Throws ContentError when the text is not well-formed.
  static XmlElement Parse(std::string_view xml, std::string_view fileName);

  const Attribute* Find(std::string_view attribute) const;
  std::string Get(std::string_view attribute, std::string_view fallback = "") const;

  std::string name;
  std::vector<Attribute> attributes;
  std::vector<XmlElement> children;
  std::string text;
  SourcePlace place;
};
