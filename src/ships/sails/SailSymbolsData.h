#pragma once

#include <span>

#include "engine/Engine.h"
#include "ships/sails/SailElementInfo.h"
#include "ships/sails/SailSymbol.h"
#include "state/fleet/SaveSailSymbol.h"

class Ship;

/// The catalogue of sail emblems and the materials that show them. It is made on first use and
/// lasts as long as the game runs. It also numbers the sails of a ship that can be painted.
class SailSymbolsData : public Component {
public:
  std::vector<SailSymbolsPack> sailPacks;
  std::shared_ptr<Material> materialSymbolSquare, materialSymbolTrapez;
  std::shared_ptr<Material> materialDefaultSquare, materialDefaultTrapez;
  std::shared_ptr<Texture> materialEmptySymbolTexture;
  std::vector<Color> customizeSymbolsColors;

  static SailSymbolsData* Instance();
  static const std::vector<const SailSymbol*>& GetSymbols() { return Instance()->allSymbols; }
  static const SailSymbol* FindSymbol(int uid);

  // Saved emblems. The searches give null or -1 for a sail that has none.

  static const SaveSailSymbol* FindSailSave(int sailUID, std::span<const SaveSailSymbol> saved);
  static int FindSailSaveIndex(int sailUID, std::span<const SaveSailSymbol> saved);

  // Paintable sails.

  /// For a ship that has just been created, before its rigging rearranges itself.
  static std::vector<SailElementInfo> InitPaintSailsElements(Ship* ship);
  /// The sails that the ship has, in painting order: all of them, or the one or two that suit an emblem best.
  static std::vector<SailElementInfo> FillPaintSailsElements(Ship* ship, bool all);
  static const SailElementInfo* FindPaintSailsElement(int sailUID, std::span<const SailElementInfo> sails);
  static std::string GetChildNamePath(const Ship* ship, const Object* part);

private:
  void InitiateData();

  static inline Ref<SailSymbolsData> inst;
  std::vector<const SailSymbol*> allSymbols;
};
