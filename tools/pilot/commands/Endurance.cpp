// For the programs that watch a game from outside: the test that kills it, and the benchmark of its memory.
#include <malloc.h>

#include "../Pilot.h"
#include "state/Player.h"

namespace {

/// Hands come to the quay as coins to the purse. They are stored beside the save, and must never differ from it.
void KeepSaving(Pilot& pilot, Words&) {
  constexpr int kSavesPerFrame = 20;
  int& hands = Player::career.business.visit.crew;
  if (hands != Player::gold) throw PilotFailure(fmt::format("{} hands for {} coins", hands, Player::gold));
  fmt::print("stored {}\n", Player::gold);
  for (;; pilot.RunFrames()) {
    for (int i = 0; i < kSavesPerFrame; ++i) {
      Player::AddGold(1);
      ++hands;
      Player::Save();
      fmt::print("stored {}\n", Player::gold);
    }
  }
}

void PrintHeap(Pilot&, Words&) {
  const struct mallinfo2 heap = mallinfo2();
  fmt::print("heap {}\n", heap.uordblks + heap.hblkhd);
}

const bool kRegistered = Pilot::AddCommands({
    {"keep-saving",
     "in port: earns a coin, a hand comes to the quay, saves and prints the stored gold, until it is killed",
     KeepSaving},
    {"heap", "prints how many bytes are allocated", PrintHeap},
});

}  // namespace
