/*
 * Answers settings from overrides, the environment and files, in that order. The files are merged
 * into one map on the first question that reaches them and kept until Reload, whereas the
 * environment is asked each time.
 */
#include "engine/services/Settings.h"

#include <cstdlib>
#include <fstream>
#include <sstream>

#include "engine/Engine.h"
#include "engine/services/Device.h"

namespace {

using Values = std::map<std::string, std::string, std::less<>>;

Values overrides;
std::optional<Values> fromFiles;

void ReadLines(std::istream&& lines, Values& values) {
  for (std::string line; std::getline(lines, line);) {
    // Only the first equals sign splits the line: "name = a=b" gives "a=b".
    const size_t equals = line.find('=');
    const std::string name = Str::Trim(line.substr(0, equals));
    if (equals != line.npos && !name.starts_with('#')) values[name] = Str::Trim(line.substr(equals + 1));
  }
}

Values ReadFiles() {
  Values values;
  for (const std::string& path : Content::List("settings", ".txt"))
    ReadLines(std::istringstream(Content::Read(path)), values);
  // Read last, so that its values replace those of the content files. A missing file yields no
  // lines.
  ReadLines(std::ifstream(Device::DataFolder() / "settings.txt"), values);
  return values;
}

}  // namespace

std::string Settings::Get(std::string_view name, std::string_view fallback) {
  if (const auto found = overrides.find(name); found != overrides.end()) return found->second;
  // A variable that is set but empty still counts and hides the files.
  if (const char* value = std::getenv(("GALLEONIX_" + Str::ToUpper(name)).c_str())) return value;
  if (!fromFiles) fromFiles = ReadFiles();
  const auto found = fromFiles->find(name);
  return found != fromFiles->end() ? found->second : std::string(fallback);
}

int Settings::GetInt(std::string_view name, int fallback) { return Str::ParseInt(Get(name)).value_or(fallback); }

void Settings::Set(std::string_view name, std::string_view value) { overrides[std::string(name)] = value; }

void Settings::Reload() {
  // Values given to Set are lost as well.
  overrides.clear();
  fromFiles.reset();
}
