/*
 * Decides which received match packets take effect and passes them to the game or to a ship. One
 * MatchPackets object serves one packet: Dispatch finds the catalogue entry of its type, checks
 * the sender, then the moment, and only then reads the fields and calls the handler. The rules
 * peek at the payload through streams of their own, so recvStream still stands at the first field
 * when the handler's are read.
 */
#include "match/controller/MatchPackets.h"

#include "match/modes/Mission_Multiplayer.h"
#include "match/rules/MatchRules.h"
#include "ships/ShipsManager.h"
#include "state/factions/Party.h"

void MatchPackets::Put(NetByteStream& stream, const ReceivedMultiDamage& report) {
  // A hull of 5, no sail and a crew of 2 give mask 1 | 4 = 5, followed by two floats. Take reads
  // them back in the same order.
  const auto mask = uint8_t((report.hull > 0 ? 1 : 0) | (report.sail > 0 ? 2 : 0) | (report.crew > 0 ? 4 : 0));
  stream.Write(mask);
  for (const float amount : {report.hull, report.sail, report.crew}) {
    if (amount > 0) stream.Write(amount);
  }
}

bool MatchPackets::Take(ReceivedMultiDamage& report) {
  const int mask = recvStream.Read<uint8_t>();
  // An amount whose bit is not set is not in the stream, and its field is left as it was. A
  // negative or non-finite one refuses the whole packet.
  const auto amount = [&](int bit, float& value) { return !(mask & bit) || (Take(value) && value >= 0); };
  return amount(1, report.hull) && amount(2, report.sail) && amount(4, report.crew);
}

// Who speaks.

bool MatchPackets::FromReferee() const {
  const MultiplayerPlayer* host = match.GetServerPlayer();
  // FromPlayer() matters here: without it, an unknown sender and a missing deputy would be two
  // equal null pointers.
  return FromHost() || (host && host->isPaused && FromPlayer() && match.FindPlayer(sender) == match.GetDeputyPlayer());
}

bool MatchPackets::FromRefereeOrRacer() const {
  return FromReferee() || (match.Is(eMultiGameType::eMultiGameTypeRacing) && FromNamedPlayer());
}

bool MatchPackets::FromRefereeOrBoardPlayer() const {
  return match.Is(eMultiGameType::eMultiGameTypeBattleships) ? FromNamedPlayer() : FromReferee();
}

bool MatchPackets::FromOwner(const MultiplayerPlayer* owner) const {
  return FromPlayer() && owner && (owner->networkNum == sender || MatchRules::MayOthersActFor(*owner));
}

bool MatchPackets::FromOwnerOfParty() const {
  const auto party = NetByteStream(payload).Read<eParty>();
  // Parties that are not a player's are answered for by the host.
  return FromOwner(Party::IsNetPlayer(party) ? match.FindPlayerByParty(party) : match.GetServerPlayer());
}

bool MatchPackets::FromShipsOwner() const {
  NetByteStream stream(payload);
  const auto party = stream.Read<eParty>();
  const Ship* ship = ShipOf(party, stream.Read<int>());
  // Any player in the match passes here; Call then accepts the packet without running the handler,
  // so late news of a vanished ship is not logged as dropped.
  if (!ship) return FromPlayer();
  return FromOwner(ship->IsMultiplayerAI() ? match.GetServerPlayer() : match.FindPlayerByParty(ship->TrueParty()));
}

Ship* MatchPackets::ShipOf(eParty party, int id) { return ShipsManager::FindMultiplayerShip(party, id); }

// When.

bool MatchPackets::IsRosterOpen() const {
  // While the seas are being built, all must build the same.
  return !match.isServer || !match.IsLevelLoadingOrLoaded() || !FromPlayer() || HasSenderFinished();
}

bool MatchPackets::IsReadyToSail() const {
  // The host has made ready before he gives the order.
  const bool inLobby = !match.levelLoaded && (!match.loadingLevel || sender == match.localPlayerNum);
  // For a rematch the order is let through even while the last level is still loaded.
  return inLobby || match.restartingRevenge;
}

bool MatchPackets::IsPortTaken() const {
  return IsInPortAttack() && Mission_Multiplayer::instance && Mission_Multiplayer::instance->IsPortAttackCompleted();
}

bool MatchPackets::HasLifeLeft() const {
  const MultiplayerPlayer* victim = match.FindPlayerByParty(NetByteStream(payload).Read<eParty>());
  // With respawnCnt 2, a victim with 0 to 2 deaths passes and one with 3 does not.
  return IsAtSea() && (!victim || victim->deathsCount <= match.gameConfig.respawnCnt);
}

bool MatchPackets::HaveWeBeenAway() const {
  const MultiplayerPlayer* local = match.GetLocalPlayer();
  return IsAtSea() && local && local->setPausedTimeUnscaled > 0;
}

bool MatchPackets::MayThrow() const {
  MultiplayerPlayer* thrower = match.FindPlayer(sender);
  // Take comes last, so a packet refused on other grounds does not touch thrownBarrels.
  return IsAtSea() && thrower && thrower->thrownBarrels.Take(Time::Real());
}

bool MatchPackets::MayChat() const {
  MultiplayerPlayer* speaker = match.FindPlayer(sender);
  return speaker && speaker->chatLines.Take(Time::Real());
}

bool MatchPackets::Dispatch(NetMessage type) {
  const auto take = [&](const auto& entry) {
    // The type is compared first, so that the rules and the reading of recvStream run only for the
    // matching entry.
    return entry.type == type && (this->*entry.who)() && (this->*entry.when)() && Call(entry.handler);
  };
  return std::apply([&](const auto&... entry) { return (take(entry) || ...); }, Catalogue());
}

void MultiplayerGame::Event_receivePacket(int fromPlayerID, uint8_t packetType, std::span<const uint8_t> data) {
  if (MatchPackets(*this, fromPlayerID, data).Dispatch(NetMessage(packetType))) return;
  // Once for each, or a flood would go on in the log.
  if (refusedPackets.insert({fromPlayerID, packetType}).second)
    Log::Warning("Dropped match packet {} of player {}", packetType, fromPlayerID);
}
