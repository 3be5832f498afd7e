/*
 * Books damage on the device that sees it and tells the player concerned, so that both keep
 * matching totals. Each booking adds to an account for one party and, where it applies, to a
 * running total here. StepSendReceivedDamage empties the accounts at intervals, and the receiver
 * adds each report to his own totals. One list goes to those who dealt the damage, the other to
 * those who suffered it.
 */
#include <utility>

#include "match/controller/Sending.h"
#include "net/session/MultiplayerConfig.h"
#include "ships/Ship.h"

namespace {

// Adds an account for a party that has none. The reference is good only until the next account is
// added, so use it at once.
ReceivedMultiDamage& GetReceivedDamageByParty(std::vector<ReceivedMultiDamage>& accounts, eParty party) {
  const auto found = std::ranges::find(accounts, party, &ReceivedMultiDamage::byParty);
  return found != accounts.end() ? *found : accounts.emplace_back(ReceivedMultiDamage{.byParty = party});
}

}  // namespace

// Booking.

void MultiplayerGame::BookReceived(const Ship* hitShip, float damage, eParty byParty, DamageKind kind, float& total) {
  // Zero passes and may open an account, but SendDamageReports leaves out accounts with nothing in
  // them.
  if (!hitShip || damage < 0) return;
  // In a battle royale everybody is an enemy, but a reef or his own burning oil earns him nothing.
  if (hitShip->TrueParty() != byParty && ArePartiesEnemies(hitShip->TrueParty(), byParty)) {
    GetReceivedDamageByParty(receivedDamage, byParty).*kind += damage;
    newReceivedDamage = true;
  }
  // Stands apart from the enemy test, so damage from a reef or from himself still counts as
  // received.
  if (GetLocalPlayer() && GetLocalPlayer()->party == hitShip->TrueParty()) total += damage;
}

void MultiplayerGame::BookDealtOnPaused(const Ship* hitShip, float damage, eParty byParty, DamageKind kind,
                                        float& total) {
  // The reverse of BookReceived: the account is under the party that was hit, although the field
  // is called byParty, so that the report reaches the victim. He is told of all damage, but only
  // damage to an enemy adds to the total here.
  if (!hitShip || damage < 0) return;
  if (ArePartiesEnemies(hitShip->TrueParty(), byParty)) total += damage;
  GetReceivedDamageByParty(receivedOnPauseDamage, hitShip->TrueParty()).*kind += damage;
  newReceivedOnPausedDamage = true;
}

void MultiplayerGame::AddReceivedHullDamage(Ship* hitShip, float damage, eParty byParty) {
  BookReceived(hitShip, damage, byParty, &ReceivedMultiDamage::hull, totalReceivedDamage_hull);
}

void MultiplayerGame::AddReceivedSailDamage(Ship* hitShip, float damage, eParty byParty) {
  BookReceived(hitShip, damage, byParty, &ReceivedMultiDamage::sail, totalReceivedDamage_sail);
}

void MultiplayerGame::AddReceivedCrewDamage(Ship* hitShip, float damage, eParty byParty) {
  BookReceived(hitShip, damage, byParty, &ReceivedMultiDamage::crew, totalReceivedDamage_crew);
}

void MultiplayerGame::AddDealtHullDamageOnPaused(Ship* hitShip, float damage, eParty byParty) {
  BookDealtOnPaused(hitShip, damage, byParty, &ReceivedMultiDamage::hull, totalDealtDamage_hull);
}

void MultiplayerGame::AddDealtSailDamageOnPaused(Ship* hitShip, float damage, eParty byParty) {
  BookDealtOnPaused(hitShip, damage, byParty, &ReceivedMultiDamage::sail, totalDealtDamage_sail);
}

void MultiplayerGame::AddDealtCrewDamageOnPaused(Ship* hitShip, float damage, eParty byParty) {
  BookDealtOnPaused(hitShip, damage, byParty, &ReceivedMultiDamage::crew, totalDealtDamage_crew);
}

// Reporting.

template <NetMessage type>
void MultiplayerGame::SendDamageReports(std::vector<ReceivedMultiDamage>& accounts) {
  // The list is emptied before sending, so no damage is reported twice. An account whose party has
  // no player is dropped with it.
  for (const ReceivedMultiDamage& account : std::exchange(accounts, {})) {
    const MultiplayerPlayer* player = FindPlayerByParty(account.byParty);
    const bool isEmpty = account.hull <= 0 && account.sail <= 0 && account.crew <= 0;
    if (player && !isEmpty) Send<type>(player->networkNum, account);
  }
}

void MultiplayerGame::StepSendReceivedDamage(bool sendSomethingNow) {
  // Each list has its own flag and clock. News that is not yet due keeps its flag, so the damage
  // gathers until a later call. The flag and clock change only when true is returned, and the
  // caller must then send.
  const auto takeIfDue = [sendSomethingNow](bool& news, double& lastSent) {
    if (!news || (!sendSomethingNow && Time::Now() - lastSent <= MultiplayerConfig::sendReceivedDamageRatio))
      return false;
    news = false;
    lastSent = Time::Now();
    return true;
  };
  if (takeIfDue(newReceivedDamage, lastSendDamageTime)) {
    SendDamageReports<NetMessage::eMsg_SetDealtDamage>(receivedDamage);
  }
  if (takeIfDue(newReceivedOnPausedDamage, lastSendOnPauseDamageTime)) {
    SendDamageReports<NetMessage::eMsg_SetReceivedOnPauseDamage>(receivedOnPauseDamage);
  }
}

// A report holds only what was added since the last one, so it is added to the totals and does not
// replace them.
void MultiplayerGame::Receive_SetDealtDamage(ReceivedMultiDamage report) {
  totalDealtDamage_hull += report.hull;
  totalDealtDamage_sail += report.sail;
  totalDealtDamage_crew += report.crew;
}

void MultiplayerGame::Receive_SetReceivedOnPauseDamage(ReceivedMultiDamage report) {
  totalReceivedDamage_hull += report.hull;
  totalReceivedDamage_sail += report.sail;
  totalReceivedDamage_crew += report.crew;
}
