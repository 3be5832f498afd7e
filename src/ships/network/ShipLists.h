#pragma once

#include "engine/Engine.h"

class Ship;
enum class eParty;

/// The reports of several ships in one packet: their count, then each of them, every piece ending in ";".
namespace ShipLists {

using Ships = std::vector<Ref<Ship>>;

/// Leaves out empty reports, and is empty when all are.
std::string Join(const std::vector<std::string>& reports);
/// Never more than are really there, whatever the count claims.
std::vector<std::string> Split(std::string_view list);

// These collect, and so use up, the ships' news.

std::string Positions(const Ships& ships);
std::string Events(const Ships& ships);
std::string ClientDamage(const Ships& copies);

// `ships` are those of the sender's party or, with `ai`, the computer's, which only the host may speak for.

void ReadPositions(eParty sender, bool ai, const Ships& ships, int timeStamp, std::string_view list);
void ReadEvents(eParty sender, bool ai, const Ships& ships, std::string_view list, bool fireOnlyRemoveAmmo);
void ReadClientDamage(eParty sender, std::string_view list);

}  // namespace ShipLists
