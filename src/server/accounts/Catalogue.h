#pragma once

#include <filesystem>
#include <map>
#include <string>

/// What the operator can give away besides gold and rubies: the products and ship types of the game's content, with
/// their English names. The game passes over what it does not know, so a slip has to be caught here.
class Catalogue {
public:
  explicit Catalogue(const std::filesystem::path& content);

  // Both throw what there is, and last of all what there is not.
  void CheckProduct(const std::string& id) const;
  /// "gold=500", "rubins=5", "plans=304-50", a product or "*", as `grant` and prizes have them.
  void CheckItem(const std::string& item) const;

  std::string ListProducts() const;
  std::string ListShipTypes() const;

private:
  std::map<std::string, std::string> products;
  std::map<int, std::string> shipTypes;
};
