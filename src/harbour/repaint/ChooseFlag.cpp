/*
 * Offers the flags of pirate clans that are no longer alive, stores the player's choice and has
 * the flags redrawn after a choice or a changed setting.
 */
#include "harbour/repaint/ChooseFlag.h"

#include "engine/render/Renderer.h"
#include "ships/flags/Flag.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "ui/settings/MUI_data.h"

COMPONENT(ChooseFlag, FIELDS(flag, flags), MESSAGES(SetFlag, UpdateFlags));

namespace {

constexpr int kFirstClan = int(eParty::pirate1);

}  // namespace

void ChooseFlag::OnEnabled() {
  for (size_t k = 0; k < flags.size(); ++k) flags[k]->SetActive(!Party::IsPirateAlive(eParty(kFirstClan + int(k))));
}

void ChooseFlag::ShowChosenFlag() { flag->SetMaterial(Party::GetFlagMaterial(eParty::player)); }

void ChooseFlag::SetFlag(int i) {
  // Button numbers start at 1 for the first clan, so 3 is stored as pirate1 plus 2, while 0 is
  // stored as it is.
  Player::SetMyFlag(i > 0 ? kFirstClan + i - 1 : i);
  Flag::updateFlags = true;
  ShowChosenFlag();
}

void ChooseFlag::UpdateFlags() {
  if (MUI_data::Get(eCheck::allFlagsPirates)) MUI_data::Set(eCheck::allFlagsHome, false);
  object->Broadcast("changeMaterial");
  MUI_data::Save();
  Flag::updateFlags = true;
}
