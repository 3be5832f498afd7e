/*
 * Fills one row for each named clan when the window is enabled, taking life or death from Party
 * and the current base from the player's highest base area.
 */
#include "state/factions/Pirates.h"

#include "engine/render/Text.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "ui/text/Trl.h"
#include "world/map/Map.h"

COMPONENT(Pirates, FIELDS(text, flag));

namespace {

constexpr int kDeadStage = 3;
constexpr float kStageWidth = 0.25f;

/// The bases that each clan falls back to, in turn.
const std::array<std::vector<int>, 7> kBasesOfClan{{{0}, {1}, {2, 5}, {3, 8, 10}, {4, 6}, {7, 9}, {11}}};

}  // namespace

void Pirates::OnEnabled() {
  for (size_t clan = 0; clan < kBasesOfClan.size(); ++clan) {
    const std::vector<int>& bases = kBasesOfClan[clan];
    const bool alive = Party::IsPirateAlive(eParty(size_t(eParty::pirate1) + clan));
    // Bases must be listed in rising order, since the number lost is also the index of the next
    // one. At maxBaseArea 8 the fourth clan has lost 3 and 8, so it sails from 10 with flag offset
    // 0.5. Each list must end with the clan's last stand in Party.cpp, or a living clan could
    // index past its end.
    const auto basesLost = std::ranges::count_if(bases, [](int base) { return base <= Player::maxBaseArea; });
    const std::string fate = alive
                                 ? Trl::Get("tOperatesFrom") + ": " + Map::GetLocationName(bases.at(size_t(basesLost)))
                                 : Trl::Get("tDead");

    text.at(clan)->text = Trl::Get(fmt::format("tName_pirate{}", clan + 1)) + " - " + fate;
    text[clan]->object->Send("TextChanged");
    flag.at(clan)->OwnMaterial()->SetTextureOffset("_AlphaTex",
                                                   {float(alive ? basesLost : kDeadStage) * kStageWidth, -0.01f});
  }
}
