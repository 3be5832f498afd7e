// Which ships may meet, the choice of one for the match, and the shop for its cargo.
#include "harbour/fleet/Ship_UI_Ships.h"
#include "lobby/rooms/MultiplayerManualLaunchSessionScreen.h"
#include "lobby/rooms/MultiplayerStartGameScreen.h"
#include "match/MultiplayerGame.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerSession.h"
#include "state/fleet/Manifest.h"
#include "state/fleet/ShipData.h"

namespace {

// Works out which ship tiers may meet and carries the player's choice from the ships screen to the
// match. PrepareShipChoice has to run before that screen opens, as it clears the mark of a choice
// and sets the permitted tiers. SetSelectedShip then records the choice, in the start screen for a
// new room and otherwise in gameConfig. OnBackFromSelectShipsScreen reads these marks to pick the
// next screen and to tell the match.
constexpr int kMerchantmenTier = 3;
// MatchingTiers never returns a negative bound, so this pair cannot be mistaken for a real range.
constexpr std::pair kAnyTier{-1, -1};

}  // namespace

bool MultiplayerSession::IsCivilTier(int id) {
  const ShipDataElement* ship = ShipData::Find(id);
  // The cliper is ruled out before its purpose is looked at, while a flute of this tier counts
  // whatever its purpose.
  if (!ship || ShipData::GetTierFromTypeID(id) != kMerchantmenTier || ship->type == eShipType::cliper) return false;
  return ship->type == eShipType::flute || ship->purpose == eShipPurpose::civil;
}

int MultiplayerSession::GetSessionTier(int id) {
  // Battleships needs no ship, and a listed room may name any number.
  if (!ShipData::Find(id)) return 0;
  // The offset sets civil ships apart from others of the same tier when ranges are compared.
  return ShipData::GetTierFromTypeID(id) + (IsCivilTier(id) ? civilTierOffset : 0);
}

std::pair<int, int> MultiplayerSession::MatchingTiers(int shipId, eMultiGameType gameType) {
  const int tier = GetSessionTier(shipId);
  const int difference = MultiplayerConfig::GetAllowedTiersDifference(gameType);
  // Only the lower end is limited: tier 1 with a difference of 2 gives 0 to 3.
  return {std::max(tier - difference, 0), tier + difference};
}

void MultiplayerSession::PrepareShipChoice(bool fromLaunchSession, std::pair<int, int> tiers) {
  selectShipFromLaunchSession = fromLaunchSession;
  selectedShipInShipsScreen = false;
  selectShipsTierMin = tiers.first;
  selectShipsScreen->SetMultiplayerMatchingTiers(tiers.first, tiers.second);
}

void MultiplayerSession::OnSelectShip(bool fromLaunchSession) {
  std::pair tiers = kAnyTier;
  if (fromLaunchSession && MultiplayerGame::instance) {
    const MultiplayerGameConfig& match = MultiplayerGame::instance->gameConfig;
    tiers = MatchingTiers(match.localPlayerShip ? match.localPlayerShip->id : 0, match.gameType);
  }
  PrepareShipChoice(fromLaunchSession, tiers);
  ShowScreen(selectShipsScreen->object);
}

bool MultiplayerSession::IsShipSelected(int id, int localIndex) const {
  if (IsChoosingForNewRoom()) return startGameScreen->IsShipSelected(id, localIndex);
  const std::optional<MultiplayerShipInfo>& ship = gameConfig.localPlayerShip;
  // The index is compared too, so that two ships of one type are told apart.
  return ship && ship->id == id && ship->localIndex == localIndex;
}

void MultiplayerSession::SetSelectedShip(bool selected, const std::shared_ptr<Manifest>& m, int idx) {
  // Deselecting does not clear this mark; only PrepareShipChoice does.
  if (selected) selectedShipInShipsScreen = true;
  if (IsChoosingForNewRoom()) {
    startGameScreen->SetSelectedShip(selected, m, idx);
  } else if (selected) {
    gameConfig.localPlayerShip = MultiplayerShipInfo{m->typeID, idx, m->uid, m->GetSaveString()};
  }
}

void MultiplayerSession::OnBackFromSelectShipsScreen() {
  if (selectShipFromLaunchSession) {
    if (!selectedShipInShipsScreen) return ShowLobby();
    startGameScreen->OnChangedSelectedShipInSession(gameConfig.localPlayerShip);
  } else if (IsChoosingForNewRoom()) {
    return ShowScreen(startGameScreen->object);
  } else if (!selectedShipInShipsScreen) {
    // A guest who will not choose a ship leaves the room.
    SwitchToStartScreen();
    return ShowScreen(manualSessionsListScreen);
  }
  // Reached only when a ship was chosen in a room, so gameConfig holds one.
  const MultiplayerShipInfo& ship = gameConfig.localPlayerShip.value();
  MultiplayerGame::instance->SetLocalPlayerSelectedShip(ship.id, ship.localIndex, ship.uid, ship.save);
  // The list's text names the host's ship, so a guest's choice is not published.
  if (MultiplayerGame::instance->isServer) PublishGameConfig();
  ShowLobby();
}

std::shared_ptr<Manifest> MultiplayerSession::GetSelectedShipManifestForShop() const {
  return startGameScreen->GetSelectedShipManifestForShop();
}

void MultiplayerSession::OnBackFromCargoShop() {
  // Without a match the shop was opened while setting up a new room.
  if (!MultiplayerGame::instance) return ShowScreen(startGameScreen->object);
  ShowScreen(manualLaunchSessionScreen->object);
  manualLaunchSessionScreen->OnBackFromCargoShop();
}
