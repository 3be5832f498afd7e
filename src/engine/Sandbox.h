#pragma once

#include <filesystem>

/// A repeatable run for tools and tests: a data folder of its own, a fixed seed and calendar, and no
/// browser. Make one before opening the app.
class Sandbox {
public:
  /// Without a folder it uses a new one, and removes it at the end.
  explicit Sandbox(std::filesystem::path dataFolder = {}, int seed = 1);
  Sandbox(const Sandbox&) = delete;
  ~Sandbox();

  const std::filesystem::path& DataFolder() const { return folder; }

private:
  std::filesystem::path folder;
  bool temporary;
};
