/*
 * Shows the day's offer when it opens and hands the same offer to the player's job when he takes
 * it. Both steps ask Job::TodaysOffer, which keeps its answer while day and port stay the same, so
 * he gets what he has read. The hint beneath depends on the job he holds.
 */
#include "missions/jobs/Window_Job.h"

#include "engine/render/Text.h"
#include "missions/jobs/Job.h"
#include "state/Player.h"
#include "ui/UI.h"
#include "ui/hints/Message.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Trl.h"

COMPONENT(Window_Job, FIELDS(text, terms, emblem), MESSAGES(Take));

namespace {

const char* EmblemOf(eJob kind) {
  switch (kind) {
    case eJob::passenger: return "top-hat";
    case eJob::smuggle: return "hood";
    case eJob::escort: return "galleon";
    case eJob::attackTown: return "pirate-cannon";
    case eJob::cure: return "round-bottom-flask";
    case eJob::protectTown: return "castle";
    case eJob::captureShip: return "pirate-flag";
    default: return "wooden-crate";
  }
}

/// What he should know before he takes it, above all of the job that he has.
const char* TermsOf(const Job& offer) {
  const Job& held = Player::job;
  if (!held.Has()) return "tJobReplacesHint";
  // Only day and port are compared: a job from day 12 differs from an offer of day 13 in the same
  // port.
  const bool taken = std::tie(held.day, held.startArea) == std::tie(offer.day, offer.startArea);
  return taken ? "tJobTaken" : "tQuestReplacesJob";
}

}  // namespace

void Window_Job::OnEnabled() {
  const Job& offer = Job::TodaysOffer();
  UI::SetText(text, offer.GetText());
  UI::SetKey(terms, TermsOf(offer));
  UI::SetIcon(emblem, EmblemOf(offer.type));
}

void Window_Job::Take() {
  SoundManager::Play(eSoundFX::new_mission);
  Player::job.Take(Job::TodaysOffer());
  Message::Tell(Trl::Get("tJobTaken"));
}
