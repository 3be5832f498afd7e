// Turns the sources in content/ into the textures and sounds that the game loads.

#include "Art.h"
#include "Bakery.h"
#include "Coasts.h"
#include "NoiseArt.h"
#include "Sounds.h"
#include "WordLists.h"

#include <fmt/format.h>

int main(int argc, char** argv) {
  if (argc != 3) {
    fmt::print(stderr, "usage: {} PROJECT_FOLDER BAKED_FOLDER\n", argv[0]);
    return 2;
  }
  try {
    Bakery bakery(argv[1], argv[2]);
    AddSounds(bakery);  // First, because the tunes take longest.
    AddCoasts(bakery);
    AddArt(bakery);
    AddNoiseArt(bakery);
    AddWordLists(bakery);
    return bakery.Run() ? 0 : 1;
  } catch (const std::exception& failure) {
    fmt::print(stderr, "bake: error: {}\n", failure.what());
    return 1;
  }
}
