#include "Art.h"

#include "Bakery.h"
#include "Picture.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <map>
#include <set>

namespace {

constexpr int kIconPixels = 128;
constexpr std::string_view kIconPrefix = "icon:";
constexpr const char* kNameLetters = "abcdefghijklmnopqrstuvwxyz0123456789-";

/// SVG paths on a page of 512 x 512, by icon name.
using IconSet = std::map<std::string, std::string, std::less<>>;

IconSet ReadIconSet(const Bakery& bakery) {
  const auto file =
      nlohmann::json::parse(Bakery::Read(bakery.Project() / "node_modules/@iconify-json/game-icons/icons.json"));
  IconSet icons;
  for (const auto& [name, icon] : file.at("icons").items()) icons[name] = icon.at("body");
  return icons;
}

/// Names reach a renderer through template parameters, tables and code, so anything in quotes
/// that is an icon's name counts, as does a name after "icon:". A chance match costs a small file.
void FindIconNames(std::string_view text, const IconSet& icons, std::set<std::string>& used) {
  for (auto mark = text.find_first_of("\":"); mark != text.npos; mark = text.find_first_of("\":", mark + 1)) {
    const std::string_view rest = text.substr(mark + 1);
    const std::string_view name = rest.substr(0, rest.find_first_not_of(kNameLetters));
    const bool named =
        text[mark] == '"' ? rest.substr(name.size()).starts_with('"') : text.substr(0, mark + 1).ends_with(kIconPrefix);
    if (named && icons.contains(name)) used.emplace(name);
  }
}

/// Resolves `<use href="icon:anchor"/>` by appending that icon to the document.
std::string EmbedIcons(std::string svg, const IconSet& icons) {
  constexpr std::string_view link = "href=\"icon:";
  std::map<std::string, std::string> embedded;
  for (auto at = svg.find(link); at != svg.npos; at = svg.find(link, at)) {
    const auto start = at + link.size();
    const std::string name = svg.substr(start, svg.find('"', start) - start);
    if (!icons.contains(name)) throw std::runtime_error("there is no icon named " + name);
    embedded[name] = icons.at(name);
    svg.replace(at, link.size(), "href=\"#icon-");
  }
  for (const auto& [name, paths] : embedded)
    svg.insert(svg.rfind("</svg>"), fmt::format(R"(<defs><g id="icon-{}">{}</g></defs>)", name, paths));
  return svg;
}

void AddSvg(Bakery& bakery, std::string output, const std::string& svg) {
  bakery.Add(std::move(output), svg, [svg](const Bakery::Path& file) { Picture::FromSvg(svg).Save(file); });
}

void AddUsedIcons(Bakery& bakery, const IconSet& icons) {
  std::set<std::string> used;
  const auto search = [&](const Bakery::Path& folder, std::string_view extension) {
    for (const Bakery::Path& file : Bakery::Find(folder, extension)) FindIconNames(Bakery::Read(file), icons, used);
  };
  search(bakery.Content(), ".xml");
  search(bakery.Content(), ".txt");
  search(bakery.Project() / "src", ".cpp");
  // The margin keeps a transparent rim in the smaller mipmaps.
  for (const std::string& name : used)
    AddSvg(bakery, "icons/" + name + ".png",
           fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="{0}" )"
                       R"(viewBox="-8 -8 528 528" color="#fff">{1}</svg>)",
                       kIconPixels, icons.at(name)));
}

}  // namespace

void AddArt(Bakery& bakery) {
  const IconSet icons = ReadIconSet(bakery);
  for (const Bakery::Path& file : Bakery::Find(bakery.Content() / "art", ".svg")) {
    const auto output = file.lexically_relative(bakery.Content()).replace_extension(".png");
    AddSvg(bakery, output.string(), EmbedIcons(Bakery::Read(file), icons));
  }
  AddUsedIcons(bakery, icons);
}
