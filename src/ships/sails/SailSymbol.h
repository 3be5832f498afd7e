#pragma once

#include "engine/Engine.h"
#include "state/player/eSpecial.h"

struct SailSymbolsPack;

/// An emblem that can be painted on a sail. White in its texture takes the first colour, black the second.
struct SailSymbol {
  std::shared_ptr<Texture> texture;
  bool haveColor1 = true;
  bool haveColor2 = true;
  Color defaultColor1 = kWhite;
  Color defaultColor2 = kBlack;
  const SailSymbolsPack* pack = nullptr;
  int uid = 0;  ///< The pack's type times 65536 plus the slot in the pack. Saves refer to it.
};

/// Emblems that are unlocked together, by one of the player's special values.
struct SailSymbolsPack {
  eSpecial type = eSpecial::sailSymbolsFree;
  std::vector<SailSymbol> symbols;
};
