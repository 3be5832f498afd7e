/*
 * Turns an area number into a two-word name by taking it modulo the length of each of two word
 * lists.
 */
#include "world/names/LocationNameGenerator.h"

#include <array>

namespace {

// The two lengths have no common factor, so a name comes round again only after 850 areas.
constexpr std::array kFirstWords{"Dark",          "Pirate's",    "Cursed",
                                 "Smuggler's",    "Dead",        "King's",
                                 "Shark's",       "Mermaid's",   "Corsair's",
                                 "Buccaneer",     "Privateers'", "Dead Man's",
                                 "Jolly Roger's", "Devil's",     "Crimson",
                                 "Bloody",        "Cutthroats'", "Turtle",
                                 "Davy Jones's",  "Prince's",    "Crooked",
                                 "Blue",          "Lucifer",     "Angel",
                                 "St. Mary's",    "Dolphin's",   "St. Bartholomew's",
                                 "Barracuda",     "Tortoise",    "Hammerhead's",
                                 "Marlin",        "Hangman's",   "Orca",
                                 "Saber"};
// Adding, removing or moving a word in either list renames places that players may already know.
constexpr std::array kSecondWords{"Beach",  "Island", "Reef",    "Passage", "Cape",        "Shore",    "Atoll",
                                  "Haven",  "Refuge", "Retreat", "Coast",   "Archipelago", "Channel",  "Lagoon",
                                  "Depths", "Cay",    "Bay",     "Gulf",    "Shoal",       "Shallows", "Cove",
                                  "Strait", "Isle",   "Narrows", "Islet"};

}  // namespace

// Area 40 gives 40 % 34 = 6 and 40 % 25 = 15, which is "Shark's Cay". A negative area becomes a
// very large size_t, and the remainder still lies within the list.
std::string LocationNameGenerator::Get(int area) {
  return std::string(kFirstWords[size_t(area) % kFirstWords.size()]) + " " +
         kSecondWords[size_t(area) % kSecondWords.size()];
}
