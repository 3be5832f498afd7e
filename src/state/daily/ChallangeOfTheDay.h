#pragma once

#include "state/cargo/eCargo.h"
#include "state/daily/ChallangeParams.h"
#include "state/factions/eParty.h"

class Manifest;
class Ship;

/// Follows the day's challenge through a single-player scene: it counts the player's deeds, and pays a ruby once he is
/// in port with the challenge met. Callers do nothing while there is no instance.
class ChallangeOfTheDay : public Component {
public:
  static inline Ref<ChallangeOfTheDay> instance;

  // ---- Deeds ----

  void OnShipSunk(const Ship& ship, eParty byParty);
  void OnTreasureFound();
  void OnSellCargoInShop(const Manifest& seller, eCargo cargoType, int amount);
  void OnBuyCargoInShop(eCargo cargoType, int amount);

  // ---- Progress and texts ----

  int GetCurrentChallangeProgressPercent() const;
  int GetCurrentChallangeProgressCount() const;
  int GetCurrentChallangeTotalCount() const;
  static int GetBringCargoChallangeAmountRounded(const ChallangeParams& challange);
  std::string GetCurrentChallangeInfoText() const;
  std::string GetWindowChallangeInfo() const;

protected:
  void OnCreated() override;
  void Update() override;

private:
  Task Begin();
  void ReadChallange();
  void RenewAfterMidnight();
  bool IsCounting(ChallangeType type);
  bool IsWantedHere(eCargo cargoType);
  void Count(int amount);
  int Counter() const;
  /// Met, and he is in port.
  bool IsEarned() const;
  void Complete();
  Task ShowLoginNotice();
  Task ShowNewChallangeNotice();

  std::optional<ChallangeParams> currentChallange;
  bool currentChallangeIsCompleted = false;
  bool challangeWasRead = false;
};
