/*
 * Opens a service's screen from a template and carries its words to the listener given to `Open`.
 * `Report` leaves the screen open, `Answer` closes it first.
 */
#include "engine/services/sandbox/ServiceScreen.h"

#include "engine/render/Text.h"

COMPONENT(ServiceScreen, FIELDS(holdsGame), MESSAGES(Report, Answer));

ServiceScreen& ServiceScreen::Open(std::string_view name, Listener listener) {
  Object* root = Templates::Spawn(fmt::format("services/{}", name));
  root->KeepAcrossScenes();
  auto& screen = root->Require<ServiceScreen>();
  screen.listener = std::move(listener);
  return screen;
}

void ServiceScreen::SetText(std::string_view part, const std::string& text) const {
  // `part` must name a descendant that has a `Text`; the result is not checked.
  Object* label = object->FindDescendant(part);
  label->Require<Text>().text = text;
  label->Send("TextChanged");
}

void ServiceScreen::Report(const std::string& word) {
  if (listener) listener(word);
}

void ServiceScreen::Answer(const std::string& word) {
  // Switched off before the report, so the listener runs with the screen already closed. `Report`
  // still reads the listener after `Destroy`, so the component must outlive that call.
  object->SetActive(false);
  object->Destroy();
  Report(word);
}

void ServiceScreen::OnEnabled() {
  if (holdsGame) hold.emplace();
}

void ServiceScreen::OnDisabled() { hold.reset(); }
