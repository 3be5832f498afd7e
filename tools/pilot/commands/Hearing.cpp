// What a player would hear.
#include <filesystem>

#include "../Pilot.h"
#include "engine/audio/Audio.h"
#include "harness/Recording.h"

namespace {

/// Sound keeps to the wall clock, so the game has to as well.
void Record(Pilot& pilot, Words& words) {
  PlayIntoFile(std::filesystem::absolute(words.Text()));
  pilot.realTime = true;
  Audio::Open();
}

const bool kRegistered = Pilot::AddCommands({
    {"record FILE", "plays in real time from here on, and into that wave file", Record},
});

}  // namespace
