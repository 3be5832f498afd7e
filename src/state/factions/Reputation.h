#pragma once

#include "engine/Engine.h"
#include "state/factions/eParty.h"

/// The ranks of reputation, and the window that shows the player's standing with every nation and trade.
class Reputation : public Component {
public:
  /// A rank is held above its threshold, on the scale of Player::GetReputation.
  static constexpr float pirate = 0.01f;
  static constexpr float smuggler = 0.2f;
  static constexpr float sailor = 0.4f;
  static constexpr float merchant = 0.75f;
  static constexpr float nobleMerchant = 0.93f;

  /// Sixteen rows: five nations, smugglers, passengers, the captain, and the eight later nations.
  std::vector<Ref<Text>> text;
  std::vector<Ref<Renderer>> progress;

  /// The title of the player's rank with a party.
  static std::string GetText(eParty p);
  /// Changes his standing with a nation. Returns what has to be added to the news of it if that closes her ports.
  static std::string Change(int points, eParty nation);

protected:
  void OnEnabled() override;

private:
  void ShowNation(size_t row, eParty nation);
  void ShowRow(size_t row, const std::string& line, float fill);
};
