#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// Collects the files that are to be baked, then makes those that are out of date, in parallel.
/// Each kind of source has a function that reads `content/` and adds its jobs.
class Bakery {
public:
  using Path = std::filesystem::path;
  /// Writes the file it is given. It runs on a worker thread, and throws to report a failure.
  using Maker = std::function<void(const Path& file)>;

  /// @param project holds `content/` and `node_modules/`.
  Bakery(Path project, Path baked);

  const Path& Project() const { return project; }
  Path Content() const { return project / "content"; }

  /// @param output is relative to the baked folder.
  /// @param recipe is everything the result depends on: it is made again when that text changes.
  void Add(std::string output, std::string_view recipe, Maker make);

  /// Makes what is missing or changed, and removes what no job makes any more.
  /// Failures are printed; the result is whether there was none.
  bool Run();

  /// The files under a folder with an extension (".svg"), sorted. The folder need not exist.
  static std::vector<Path> Find(const Path& folder, std::string_view extension);
  static std::string Read(const Path& file);

private:
  struct Job {
    std::string output;
    std::size_t fingerprint;
    Maker make;
    bool fresh = false;
  };

  void MarkFreshAndSweep();
  void Make(Job& job) const;
  void WriteLedger() const;

  Path project;
  Path baked;
  std::vector<Job> jobs;
};
