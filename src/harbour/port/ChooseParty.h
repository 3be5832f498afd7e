#pragma once

#include "engine/Engine.h"
#include "state/factions/eParty.h"

class Location;

/// The politics screen. A freelancer buys a letter of marque from the town's nation here, and a privateer gives his up.
class ChooseParty : public Component {
public:
  Ref<Text> text;
  Ref<Object> buttonBuy, buttonFree, checkBoxFreelanceSmugglerFlag;
  Ref<Renderer> flag;

  /// The old powers ask up to twice as much of a captain they think little of.
  static int LetterPrice(eParty nation);
  bool IsBuyActive() const;
  void BuyLetter();
  void Freelancer();
  /// Applies the flag options; of the two that exclude each other, the home flag wins.
  void UpdateFlags();

private:
  void OnEnabled() override;
  void Print(bool printPrice);
  std::string Advice(bool printPrice) const;
  void ChangeAllegiance(eParty home);

  Ref<Location> loc;
  eParty party = eParty::freelancer;  ///< Of this place.
  int cost = 0;
};
