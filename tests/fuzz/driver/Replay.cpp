// replay-game TARGET FILE-OR-FOLDER...: gives each file to the target, on every stage and in full.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>
#include <sstream>

#include "fuzz/FuzzTarget.h"

namespace fs = std::filesystem;

int main(int argc, char** argv) {
  std::set<fs::path> files;
  for (int i = 2; i < argc; ++i) {
    fs::is_directory(argv[i]) ? files.insert(fs::directory_iterator(argv[i]), {}) : void(files.insert(argv[i]));
  }
  if (files.empty()) {
    std::cerr << "Name a target, and some files or folders.\n";
    return 2;
  }

  const std::unique_ptr<FuzzTarget> target = FuzzTarget::Make(argv[1]);
  for (int stage = 0; stage < target->StageCount(); ++stage) {
    target->SetStage(stage);
    for (const fs::path& file : files) {
      std::cerr << "Stage " << stage << ": " << file.string() << std::endl;
      std::ostringstream bytes;
      bytes << std::ifstream(file, std::ios::binary).rdbuf();
      const bool accepted = target->Take(bytes.str());
      // A seed that the format has left behind would lead the fuzzer nowhere.
      FuzzTarget::Require(accepted || !file.filename().string().starts_with("seed"), "the seed was refused");
      if (accepted) target->Play(bytes.str());
    }
  }
}
