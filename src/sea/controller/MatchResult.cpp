// The scene controller's windows at the end of a match.
#include "cloud/account/CloudSave_UserSession.h"
#include "engine/render/Text.h"
#include "frame/components/CloudSave_Checkbox.h"
#include "frame/dev/DevConsole.h"
#include "match/modes/Mission_Multiplayer.h"
#include "match/rules/MatchRules.h"
#include "net/session/MultiplayerConfig.h"
#include "net/session/MultiplayerPlayer.h"
#include "net/web/MultiplayerWWW.h"
#include "sea/MatchQueries.h"
#include "sea/controller/Blink.h"
#include "sea/controller/Mission_UI.h"
#include "state/player/eBackFromMulti.h"
#include "ui/UI.h"
#include "ui/hints/IngameUI.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

namespace {

using enum eMultiGameType;

// Positions in MultiplayerFinishMissionTexts. The twelve figures of ShowFigures fill 2 to 13 in
// order, so the names here must agree with the array there: victory gold is the eighth figure and
// lands on 2 + 7 = 9, the score is the eleventh and lands on 2 + 10 = 12. Moving or adding a
// figure means renumbering these.
enum ResultText { title = 0, subtitle = 1, firstFigure = 2, victoryGold = 9, score = 12, tournament = 13, factor = 14 };
// Positions in MultiplayerFinishMissionVictoryLabels, named only for the labels that ShowFigures
// switches on their own.
enum ResultLabel { scoreLabel = 1, tournamentLabel = 2 };

/// Outside a race, and in one not yet finished, 0.
int RacingPlace(const MultiplayerGame& match) {
  const MultiplayerPlayer* local = match.GetLocalPlayer();
  return local && IsMatchOfType(eMultiGameTypeRacing) ? local->racingFinishPlace : 0;
}

// Empty unless the game is for clans only and the local player is known. The rival is the first
// player in the starting list whose tag differs from the local one, so a rival who has left since
// is still found. If all share one tag, the rival's tag is passed on as empty.
std::string ClanPrefix(const MultiplayerGame& match) {
  const MultiplayerPlayer* local = match.GetLocalPlayer();
  if (!local || !match.gameConfig.clansOnlyGame) return "";
  const auto rival =
      std::ranges::find_if(match.allPlayersOnStart, [&](auto& one) { return one->clanTag != local->clanTag; });
  const std::string rivalTag = rival == match.allPlayersOnStart.end() ? "" : (*rival)->clanTag;
  return Trl::GetFormat("tNetClanVsClanLabel", MultiplayerConfig::ClanTag(local->clanTag),
                        MultiplayerConfig::ClanTag(rivalTag)) +
         "  -  ";
}

// The order of the tests decides. A place in a race comes before the result flags, so a second
// place is titled with its number whatever they say. The clan prefix goes only with results
// decided without a place, and not with a draw by cut-off.
std::string Title(const MultiplayerGame& match, int place, bool victory, bool draw) {
  if (place > 1) return Trl::GetFormat("tNetRacingFinishedScreenTitle", place);
  if (place == 1) return Trl::Get("tMultiplayerMissionFinished");
  if (victory) return ClanPrefix(match) + Trl::Get("tMultiplayerMissionFinished");
  if (draw && MatchRules::IsCutOff(match)) return Trl::Get("tMultiplayerMissionCutOff");
  return ClanPrefix(match) + Trl::Get(draw ? "tMultiplayerMissionDraw" : "tMultiplayerMissionFailed");
}

// Stays empty for a winner and for a racer with a place, whose title already says enough. The
// cut-off test is the same as in Title, so that the two lines tell the same story.
std::string Subtitle(const MultiplayerGame& match, int place, bool victory, bool draw) {
  if (place > 0 || victory) return "";
  if (draw && MatchRules::IsCutOff(match)) return Trl::Get("tNetDisconnedtedFromServerInGame");
  return Trl::Get(draw ? "tMultiplayerMissionInfoDrawTimeLimit" : "tMultiplayerTryAgain");
}

// True only if the saved reply can be parsed and the match's score tier lies within its limits,
// both ends included: with limits 2 and 4, tiers 2 to 4 count and 5 does not.
bool CountsForTournament(const MultiplayerGame& match) {
  const std::string& reply = CloudSave_UserSession::active_tournament_info_saved;
  if (reply.empty()) return false;
  const auto info = MultiplayerWWW::ParseTournamentInfo(reply);
  const int tier = match.GetScoreTier();
  return info && info->min_type <= tier && tier <= info->max_type;
}

void ShowFigures(Mission_UI& ui, const MultiplayerGame& match) {
  // The order is that of the text fields from firstFigure on, since the loop below pairs them by
  // position alone.
  const std::array figures{TruncateToInt(match.totalDealtDamage_hull),
                           TruncateToInt(match.totalDealtDamage_sail),
                           TruncateToInt(match.totalDealtDamage_crew),
                           TruncateToInt(match.totalReceivedDamage_hull),
                           TruncateToInt(match.totalReceivedDamage_sail),
                           TruncateToInt(match.totalReceivedDamage_crew),
                           match.finishMissionDamageRewardGold,
                           match.finishMissionVictoryRewardGold,
                           match.finishMissionTotalRewardGold,
                           match.finishMissionExperiencePoints,
                           match.finishMissionScorePoints,
                           match.finishMissionTournamentPoints};
  const auto& texts = ui.MultiplayerFinishMissionTexts;
  for (size_t i = 0; i < figures.size(); ++i) UI::SetText(texts[firstFigure + i], std::to_string(figures[i]));
  UI::SetText(texts[factor], fmt::format("x {}", match.finishMissionVictoryMultiplication));
  // A factor of 1 changes nothing and is not shown; a factor of 2 reads "x 2".
  SetActive(texts[factor], match.finishMissionVictoryMultiplication > 1);

  // No gun is fired in battleships, so a picture takes the place of the damage.
  SetActive(ui.MultiplayerFinishMissionWindow->Find("Damage"), !IsBattleshipsMatch());
  SetActive(ui.MultiplayerFinishMissionWindow->Find("Emblem"), IsBattleshipsMatch());

  const bool scored = match.HaveScorePointsToSend(false);
  // The tournament row depends on the score row: without points to send, the saved reply is not
  // even parsed.
  const bool inTournament = scored && CountsForTournament(match);
  SetActive(texts[score], scored);
  SetActive(ui.MultiplayerFinishMissionVictoryLabels[scoreLabel], scored);
  SetActive(texts[tournament], inTournament);
  SetActive(ui.MultiplayerFinishMissionVictoryLabels[tournamentLabel], inTournament);
}

// Writes the alpha in both cases, so that a victory shown after a loss gets its full colour back.
// Only alpha is touched; the hue of each text stays.
void DimVictoryRows(Mission_UI& ui, bool dim) {
  const float alpha = dim ? 0.5f : 1;
  for (ResultText row : {victoryGold, score}) ui.MultiplayerFinishMissionTexts[row]->color.a = alpha;
  for (Text* label : ui.MultiplayerFinishMissionVictoryLabels) label->color.a = alpha;
}

// Sets all three controls on each call, so that a caller names a whole state and nothing is left
// over from the one before.
void ShowRevengeControls(Mission_UI& ui, bool ask, bool shop, bool ready) {
  // Battleships has no ship to choose, and so nothing to get ready.
  const bool choosesShip = !IsBattleshipsMatch();
  SetActive(ui.MultiplayerFinishButtonRevenge, ask);
  SetActive(ui.MultiplayerFinishButtonShop, shop && choosesShip);
  SetActive(ui.MultiplayerFinishButtonRevengeReady, ready && choosesShip);
}

// Swaps the two close buttons along with the revenge button. MultiplayerFinishButtonClose2 doubles
// as the record that a rematch is on offer, which UpdateMultiplayerFinishWindow reads to notice
// the moment the offer ends.
void OfferRevenge(Mission_UI& ui, bool possible) {
  ui.MultiplayerFinishButtonClose->SetActive(!possible);
  ui.MultiplayerFinishButtonClose2->SetActive(possible);
  ShowRevengeControls(ui, possible, false, false);
}

// A lost connection is reported first. Otherwise the first starting player who can no longer be
// found by network number is named; if all are still there, the reason is empty.
std::string WhyNoRematch(const MultiplayerGame& match) {
  if (match.disconnectedFromServer) return Trl::Get("tNetError_FailedJoinServer");
  const auto gone =
      std::ranges::find_if(match.allPlayersOnStart, [&](auto& one) { return !match.FindPlayer(one->networkNum); });
  if (gone == match.allPlayersOnStart.end()) return "";
  return Trl::Format(Trl::Get("tNetPlayerLeftInGame"), {MultiplayerGame::GetNameWithClan(gone->get())});
}

bool OthersAreStillRacing() {
  return IsMatchOfType(eMultiGameTypeRacing) && Mission_Multiplayer::instance &&
         Mission_Multiplayer::instance->GetOtherPlayerNotFinishedRacing(false);
}

}  // namespace

void Mission_UI::ShowMultiplayerFinishMissionWindow(bool victory, bool draw) {
  const MultiplayerGame* match = MultiplayerGame::instance;
  if (!inst || !match) return;
  HideMultiplayerChat();
  if (IsBattleshipsMatch()) SetActive(inst->windowMultiBattleships, false);

  const int place = RacingPlace(*match);
  // A race is won only by the first. With place 3, a victory passed in becomes false, so the rows
  // are dimmed and the stored result is no victory; place 0, meaning no race or no finish, leaves
  // the flag as it came.
  victory = victory && place < 2;
  // Both flags are kept for OnClickMultiplayerFinishMission, which runs when the window is closed
  // and has no other word of the result.
  inst->finishMissionVictory = victory;
  inst->finishMissionDraw = draw;
  inst->MultiplayerFinishMissionWindow->SetActive(true);
  UI::SetText(inst->MultiplayerFinishMissionTexts[title], Title(*match, place, victory, draw));
  UI::SetText(inst->MultiplayerFinishMissionTexts[subtitle], Subtitle(*match, place, victory, draw));
  ShowFigures(*inst, *match);
  DimVictoryRows(*inst, !victory);

  OfferRevenge(*inst, match->IsRevengePossible());
  inst->MultiplayerFinishButtonRevengeText->Enable(true);
  // Zero means that no flip is planned yet. The text was just switched on, which is the state
  // BlinkRevengeText assumes when it starts.
  inst->blinkMultiplayerFinishMissionRevange = 0;
}

Object* Mission_UI::GetMultiplayerFinishMissionWindow() {
  return inst ? inst->MultiplayerFinishMissionWindow.get() : nullptr;
}

// Follows the rematch from frame to frame while the window is open. The branches run from the
// furthest stage back: local player ready, rematch being prepared, rematch asked for by someone.
// If none holds, the controls stay as OfferRevenge left them.
void Mission_UI::UpdateMultiplayerFinishWindow() {
  MultiplayerGame* match = MultiplayerGame::instance;
  if (!match || !MultiplayerFinishMissionWindow->IsActive()) return;
  if (!match->IsRevengePossible()) {
    const bool wasOnOffer = MultiplayerFinishButtonClose2->IsActive();
    // Written only on the change from offered to not offered. OfferRevenge then switches Close2
    // off, so later frames leave the subtitle alone, and a match that never offered a rematch
    // keeps the one it opened with.
    if (wasOnOffer) UI::SetText(MultiplayerFinishMissionTexts[subtitle], WhyNoRematch(*match));
    return OfferRevenge(*this, false);
  }

  // Battleships has no ready button to press, so asking for the rematch has to count as being
  // ready. The last test keeps this from being repeated each frame.
  if (IsBattleshipsMatch() && match->IsRevengeRequestedByLocalPlayer() && !match->IsReadyStartRevengeByLocalPlayer()) {
    match->SetReadyLocalPlayerRevenge();
  }
  // Once set, the flag holds here even if the match stops reporting it, so the controls do not
  // fall back to an earlier stage.
  readyStartRevengeByLocalPlayer |= match->IsReadyStartRevengeByLocalPlayer();
  if (readyStartRevengeByLocalPlayer) {
    ShowRevengeControls(*this, false, false, true);
    if (!MultiplayerFinishButtonRevengeReady->isChecked()) MultiplayerFinishButtonRevengeReady->SetChecked(true);
  } else if (match->restartingRevenge) {
    ShowRevengeControls(*this, false, true, true);
    // Blinking may have stopped while the text was off, so it is put back on.
    MultiplayerFinishButtonRevengeText->Enable(true);
  } else if (match->IsRevengeRequestedByAnyPlayer()) {
    ShowRevengeControls(*this, true, false, false);
    BlinkRevengeText();
  }
}

void Mission_UI::BlinkRevengeText() {
  // A reference, so that the planned time lasts between frames in the field.
  double& nextFlip = blinkMultiplayerFinishMissionRevange;
  if (nextFlip == 0) nextFlip = NextBlink(true);
  if (Time::Now() <= nextFlip) return;
  // The current state is read from the text itself, and the next interval is chosen by the new
  // state.
  const bool visible = !MultiplayerFinishButtonRevengeText->IsEnabled();
  MultiplayerFinishButtonRevengeText->Enable(visible);
  nextFlip = NextBlink(visible);
}

void Mission_UI::OnClickMultiplayerFinishMission() {
  // The HUD is wanted only by a racer who stays to watch.
  MultiplayerFinishMissionWindow->SetActive(false);
  if (!IsBattleshipsMatch()) IngameUI::Show();
  DevConsole::Log(fmt::format("OnClickMultiplayerFinishMission victory={} draw={}",
                              finishMissionVictory ? "True" : "False", finishMissionDraw ? "True" : "False"));
  // A racer who is done before the others does not leave the match: he becomes an observer, is
  // told so, and gets the score table if it is not open yet. The return keeps him from being sent
  // to base.
  if (OthersAreStillRacing()) {
    Mission_Multiplayer::instance->SwitchFinishedPlayerToObserver();
    MessageBox("tNetRacingFinishedByPlayerInfo");
    if (!showMultiRacingScore) OnSwithShowMultiRacingScore();
    return;
  }
  // Victory is tested first, then the draw; whatever is left is a defeat. A racer placed third
  // therefore leaves with Defeat, as his victory flag was cleared when the window opened.
  const eBackFromMulti failure = finishMissionDraw ? eBackFromMulti::Draw : eBackFromMulti::Defeat;
  StartTask(BackFromMissionToBase(finishMissionVictory ? eBackFromMulti::Victory : failure));
}

// Only passes the request to the match. The buttons change when UpdateMultiplayerFinishWindow next
// sees the new state.
void Mission_UI::OnClickMultiplayerFinishRevenge() {
  if (MultiplayerGame::instance) MultiplayerGame::instance->RequestLocalPlayerRevenge();
}

void Mission_UI::OnClickMultiplayerReadyRevenge() {
  if (MultiplayerGame::instance) MultiplayerGame::instance->SetReadyLocalPlayerRevenge();
}

void Mission_UI::MultiplayerLostShips() {
  // Must come first: it checks inst, which the next line relies on, and it also closes this very
  // window.
  if (!ClearScreenForResult()) return;
  inst->MultiplayerLostShipsWindow->SetActive(true);
  SoundManager::Play(eSoundFX::mission_failed);
}

void Mission_UI::OnClickMultiplayerLostShips() { DevConsole::Log("OnClickMultiplayerLostShips"); }
