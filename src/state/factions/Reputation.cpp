/*
 * Turns the player's standing into rank titles, reports when a change closes a nation's ports, and
 * fills the window's rows on enabling. Rows are numbered in the order in which OnEnabled shows
 * them, and that number picks the text, the progress bar and, for a nation not yet available, the
 * message.
 */
#include "state/factions/Reputation.h"

#include "engine/render/Text.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "ui/text/Trl.h"

COMPONENT(Reputation, FIELDS(text, progress));

std::string Reputation::GetText(eParty p) {
  const float standing = Player::GetReputation(p);
  // The highest threshold is tested first and the comparison is strict: a standing of exactly 0.75
  // still reads as sailor.
  if (standing > nobleMerchant) return Trl::Get("tReputationNobleMerchant");
  if (standing > merchant) return Trl::Get("tReputationMerchant");
  if (standing > sailor) return Trl::Get("tReputationSailor");
  return Trl::Get(standing > smuggler ? "tReputationSmuggler" : "tReputationPirate");
}

std::string Reputation::Change(int points, eParty nation) {
  const bool wasWelcome = Player::GetReputation(nation) >= smuggler;
  Player::AddReputation(points, nation);
  // Only the step across the threshold is reported: falling from 0.22 to 0.19 returns the notice,
  // and a further fall returns an empty string. The standing must therefore be read both before
  // and after AddReputation.
  const bool closed = wasWelcome && Party::IsNation(nation) && Player::GetReputation(nation) < smuggler;
  return closed ? "\n\n" + Trl::GetFormat("tPortsClosed", Trl::Get("tPartyOf_" + EnumName(nation))) : "";
}

void Reputation::OnEnabled() {
  // A price factor of 1.25 is shown as 25 percent.
  const auto extraPercent = [](float factor) { return RoundToInt((factor - 1) * 100); };
  size_t row = 0;
  for (int nation = int(eParty::british); nation <= int(eParty::netherland); ++nation)
    ShowNation(row++, eParty(nation));
  ShowRow(row++, Trl::GetFormat("tReputationSmugglers", extraPercent(Player::SmugglerPriceMul())),
          Player::GetReputationSmuggler());
  ShowRow(row++, Trl::GetFormat("tReputationFerry", extraPercent(Player::FerryPriceMul())),
          Player::GetReputationFerry());
  ShowRow(row++, Trl::GetFormat("tReputationCaptain", Player::HirePrice(), extraPercent(Player::HireCrewMul())),
          Player::GetReputationCaptain());
  for (int nation = int(eParty::portugal); nation <= int(eParty::dominican); ++nation)
    ShowNation(row++, eParty(nation));
}

void Reputation::ShowNation(size_t row, eParty nation) {
  const std::string name = Trl::Get("tReputation_" + EnumName(nation)) + ":  ";
  if (Party::IsAvailable(nation)) {
    ShowRow(row, name + GetText(nation), Player::GetReputation(nation));
  } else {
    // The row is part of the text key, so portugal, in row 8, uses tAvailable8; moving rows would
    // attach the wrong message.
    ShowRow(row, name + Trl::Get(fmt::format("tAvailable{}", row)), 0);
  }
}

void Reputation::ShowRow(size_t row, const std::string& line, float fill) {
  text.at(row)->text = line;
  // Sent after the new text is in place, so that receivers find the current line.
  text[row]->object->Send("TextChanged");
  progress.at(row)->OwnMaterial()->SetFloat("_progress", fill);
}
