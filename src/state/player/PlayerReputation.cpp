// The player's standing with nations, smugglers, passengers and his own crews.
#include "missions/quests/SideQuestsManager.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/factions/Reputation.h"
#include "ui/hints/Message.h"
#include "ui/text/Trl.h"
#include "world/map/Location.h"
#include "world/map/Map.h"

namespace {

// Counts standing in points from 0 to 100 and hands it out as a share from 0 to 1. Nations are
// reached through PointsWith, while smugglers, passengers and captains have counters of their own.
// The shares of smugglers and passengers raise what they pay, and a large enough shop deal earns
// points with the party that holds the place.
constexpr int kNeutral = 50;
constexpr int kSmallestNoticedDeal = 100;  // Gold.
constexpr int kGoldPerExtraPoint = 600;
constexpr int kMostPointsForADeal = 3;
constexpr float kDealMessageSeconds = 10;
constexpr float kCaptainMessageSeconds = 5;

/// Null for a party that keeps no opinion of the player.
int* PointsWith(eParty party) {
  switch (party) {
    case eParty::portugal: return &Player::reputationPortugal;
    case eParty::usa: return &Player::reputationUSA;
    case eParty::haiti: return &Player::reputationHaiti;
    case eParty::venezuela: return &Player::reputationVenezuela;
    case eParty::colombia: return &Player::reputationColombia;
    case eParty::mexico: return &Player::reputationMexico;
    case eParty::panama: return &Player::reputationPanama;
    case eParty::dominican: return &Player::reputationDominican;
    // Parties without a counter of their own use their enum value as an index, and the size check
    // turns one beyond the array into null.
    default: return size_t(party) < Player::reputation.size() ? &Player::reputation[size_t(party)] : nullptr;
  }
}

/// A division, since it gives the very float that a threshold's literal does; 20 * 0.01f falls short of 0.2f.
float Share(int points) { return float(points) / 100; }

// What goes past either end is lost: 95 plus 10 gives 100, and a later loss of 10 leads to 90.
void Change(int& points, int by) { points = Clamp(points + by, 0, 100); }

// During the parole AddReputation neither raises nor lowers this standing, but ClearReputation
// still resets it.
bool IsOnParoleWith(eParty party) { return party == eParty::portugal && SideQuestsManager::IsLockedPortugalParole(); }

}  // namespace

float Player::GetReputation(eParty p) {
  const int* points = PointsWith(p);
  // A party without an opinion counts as neutral, a share of 0.5.
  return Share(points ? *points : kNeutral);
}

void Player::AddReputation(int points, eParty p) {
  if (IsOnParoleWith(p)) return;
  if (int* standing = PointsWith(p); standing && Party::IsAvailable(p)) Change(*standing, points);
  RaiseChangesCounter();
}

void Player::ClearReputation(eParty p) {
  if (int* points = PointsWith(p)) *points = kNeutral;
}

void Player::AddReputationFromShopTransaction(int dealGold) {
  // One place rewards him once, until a deal in another place has been rewarded. A deal that is
  // too small returns before the area is noted, so a larger one here can still count.
  if (lastshopTransactionArea == area || dealGold < kSmallestNoticedDeal) return;
  const Location* place = Map::GetLocation(area);
  // AddReputation tests the parole too, but it must be known here already, or the message would
  // announce points that are not given.
  if (!place || place->type == eLoc::isBase || IsTownConquered(area) || IsOnParoleWith(place->party)) return;

  lastshopTransactionArea = area;
  // 100 gold earn 1 point, 600 earn 2, and 1200 or more earn 3.
  const int points = std::min(1 + dealGold / kGoldPerExtraPoint, kMostPointsForADeal);
  Message::Tell(fmt::format("{} +{}", Trl::Get("tReputation"), points), {}, kDealMessageSeconds);
  AddReputation(points, place->party);
}

bool Player::IsNobleMerchant() {
  const Location* place = Map::GetLocation(area);
  return place && place->type == eLoc::town && GetReputation(place->party) > Reputation::nobleMerchant;
}

float Player::GetReputationSmuggler() { return Share(reputationSmuggler); }

// Runs from 1 to 3, so 50 points double the price.
float Player::SmugglerPriceMul() { return 1 + 2 * GetReputationSmuggler(); }

void Player::AddReputationSmuggler(int points) {
  Change(reputationSmuggler, points);
  RaiseChangesCounter();
}

float Player::GetReputationFerry() { return Share(reputationFerry); }

// Steeper than for smugglers, from 1 to 5: 50 points triple the price.
float Player::FerryPriceMul() { return 1 + 4 * GetReputationFerry(); }

void Player::AddReputationPassenger(int points) {
  Change(reputationFerry, points);
  RaiseChangesCounter();
}

float Player::GetReputationCaptain() { return Share(reputationCaptain); }

void Player::AddReputationCaptain(int points) {
  // The plus in the format shows the sign of a gain as well, so 3 reads "+3" and a loss of 2 reads
  // "-2".
  Message::Tell(Trl::GetFormat("tCaptainReputationChange", fmt::format("{:+}", points)), {}, kCaptainMessageSeconds);
  // HirePrice and HireCrewMul read this counter, so the change reaches the cost of crews at once.
  Change(reputationCaptain, points);
}
