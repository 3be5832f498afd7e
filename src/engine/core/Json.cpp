/*
 * Wraps nlohmann's JSON so that reading needs no exceptions: each step yields either a pointer
 * into the shared document or an empty node, and ValueOf turns the empty node into a JSON null.
 */
#include "engine/core/Json.h"

#include <nlohmann/json.hpp>

namespace {

const nlohmann::json& ValueOf(const std::shared_ptr<const void>& node) {
  static const nlohmann::json missing;
  return node ? *static_cast<const nlohmann::json*>(node.get()) : missing;
}

}  // namespace

Json Json::Parse(std::string_view text) {
  Json root;
  // A malformed text gives the library's discarded value, which is neither object, array, number
  // nor string.
  root.node = std::make_shared<nlohmann::json>(nlohmann::json::parse(text, nullptr, /*allow_exceptions=*/false));
  return root;
}

Json Json::operator[](std::string_view member) const {
  const nlohmann::json& value = ValueOf(node);
  Json child;
  // The child points at the member but shares ownership of the whole document, so it stays valid
  // after the root is gone. On anything but an object, `find` gives the end.
  if (const auto found = value.find(member); found != value.end()) child.node = {node, &*found};
  return child;
}

Json Json::operator[](size_t index) const {
  Json child;
  if (index < Size()) child.node = {node, &ValueOf(node)[index]};
  return child;
}

size_t Json::Size() const { return ValueOf(node).is_array() ? ValueOf(node).size() : 0; }

std::optional<int> Json::AsInt() const {
  const nlohmann::json& value = ValueOf(node);
  // The comparison catches values that do not fit: 3000000000 changes when narrowed to int. A
  // number written as 2.0 is not an integer here.
  if (!value.is_number_integer() || value.get<double>() != value.get<int>()) return std::nullopt;
  return value.get<int>();
}

std::optional<std::string> Json::AsString() const {
  if (!ValueOf(node).is_string()) return std::nullopt;
  return ValueOf(node).get<std::string>();
}
