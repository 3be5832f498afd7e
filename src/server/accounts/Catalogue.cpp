/*
 * Reads the game's English texts and two ship tables once, in the constructor, into two maps from
 * id to name. The checks then look an operator's input up in those maps and throw when it is not
 * there, with the list of valid choices in front of the complaint where there is one to show. A
 * missing or malformed table fails the construction, so the checks do not run on half a catalogue.
 */
#include "server/accounts/Catalogue.h"

#include <fstream>
#include <pugixml.hpp>
#include <regex>

#include "engine/core/Str.h"

namespace {

namespace fs = std::filesystem;

/// They have names, for the stores list them, but the game gives nothing for them.
constexpr std::array kNotForSale{"sku_brivane_all_maps", "sku_brivane_repair_kit_3"};

std::map<std::string, std::string> ReadEnglish(const fs::path& content) {
  std::map<std::string, std::string> texts;
  for (const fs::path& topic : fs::directory_iterator(content / "text/Localization/locEN")) {
    std::ifstream file(topic);
    for (std::string line; std::getline(file, line);) {
      // The split is at the first "=", so a text may hold more of them: "tKey = a=b" gives the key
      // "tKey" and the text "a=b". Lines without one are skipped.
      const size_t equals = line.find('=');
      if (equals != line.npos) texts[Str::Trim(line.substr(0, equals))] = Str::Trim(line.substr(equals + 1));
    }
  }
  return texts;
}

pugi::xml_document ReadTable(const fs::path& file) {
  pugi::xml_document table;
  if (!table.load_file(file.c_str())) throw std::runtime_error(file.string() + " cannot be read");
  return table;
}

template <class Id>
std::string List(const char* title, const std::map<Id, std::string>& entries) {
  std::string list = fmt::format("{}:\n", title);
  for (const auto& [id, name] : entries) list += fmt::format("  {}\t{}\n", id, name);
  return list;
}

}  // namespace

Catalogue::Catalogue(const fs::path& content) {
  const std::map<std::string, std::string> english = ReadEnglish(content);
  constexpr std::string_view kNameOf = "tName_";
  for (const auto& [key, name] : english) {
    // The min keeps substr from throwing on a key shorter than the prefix; such a key yields an
    // empty id and fails the test below.
    const std::string id = key.substr(std::min(key.size(), kNameOf.size()));
    if (key.starts_with(kNameOf) && id.starts_with("sku_brivane_") && std::ranges::count(kNotForSale, id) == 0)
      products[id] = name;
  }

  // A type's id is its class times 100 plus the variant. The first class is cargo afloat.
  std::vector<std::string> classes;
  const pugi::xml_document classTable = ReadTable(content / "tables/ship_classes.xml");
  for (const pugi::xml_node& each : classTable.first_child().children("Class")) {
    const std::string type = each.attribute("type").value();
    const auto name = english.find("tShipType_" + (type == "dbl" ? "double" : type));
    // Each class adds an entry, with its raw type if no English name is found, because the
    // position in this list is the class number.
    classes.push_back(name == english.end() ? type : name->second);
  }
  const pugi::xml_document shipTable = ReadTable(content / "tables/ships.xml");
  for (const pugi::xml_node& each : shipTable.first_child().children("Ship")) {
    const int id = each.attribute("id").as_int();
    // Type 304 is variant 4 of class 3, the fourth entry. Ids below 100 belong to the first class
    // and are left out, as is a ship without an id, which reads as 0. A class missing from the
    // table makes at() throw.
    if (id >= 100) shipTypes[id] = classes.at(size_t(id / 100));
  }
}

void Catalogue::CheckProduct(const std::string& id) const {
  if (!products.contains(Str::ToLower(id))) throw std::runtime_error(ListProducts() + "There is no product " + id);
}

void Catalogue::CheckItem(const std::string& item) const {
  // Amounts run from 1 to 999999999 without leading zeros. The digit limits here and below keep
  // the numbers within an int, so stoi cannot overflow.
  if (std::regex_match(item, std::regex(R"(\*|(gold|rubins)=[1-9]\d{0,8})"))) return;
  std::smatch plans;
  if (!std::regex_match(item, plans, std::regex(R"(plans=(\d{1,9})-(\d{1,3}))"))) {
    if (!Str::Contains(item, "=")) return CheckProduct(item);
    throw std::runtime_error(item + " must be like gold=500, rubins=5 or plans=304-50");
  }
  if (!shipTypes.contains(std::stoi(plans[1]))) {
    throw std::runtime_error(ListShipTypes() + "There is no ship type " + plans[1].str());
  }
  if (std::stoi(plans[2]) < 1 || std::stoi(plans[2]) > 100)
    throw std::runtime_error(item + " must end in 1 to 100 percent of the plans");
}

std::string Catalogue::ListProducts() const { return List("Products", products); }
std::string Catalogue::ListShipTypes() const { return List("Ship types", shipTypes); }
