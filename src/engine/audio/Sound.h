#pragma once

#include <memory>
#include <string>
#include <string_view>

/// A clip that the bake made from `content/sounds/` or `content/music/`.
class Sound {
public:
  /// The shared clip of a name such as "battle/cannon1"; empty when there is none.
  static std::shared_ptr<Sound> Load(std::string_view name);

  std::string name;
  std::string file;
  float seconds = 0;
};
