#include "WordLists.h"

#include "Bakery.h"

void AddWordLists(Bakery& bakery) {
  // Those that the game speaks. Every list applies to every text, so each further language would make some honest word
  // of these two foul.
  for (const std::string language : {"en", "es"}) {
    const Bakery::Path source = bakery.Project() / "node_modules/naughty-words" / (language + ".json");
    bakery.Add("profanity/" + language + ".json", Bakery::Read(source), [source](const Bakery::Path& file) {
      std::filesystem::copy_file(source, file, std::filesystem::copy_options::overwrite_existing);
    });
  }
}
