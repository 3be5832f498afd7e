#pragma once

#include "engine/Engine.h"
#include "engine/core/TimeControl.h"

/// A screen that belongs to a store or ad service rather than to the game. It is a template of
/// `content/templates/services/`, lies over whatever scene is running, and outlives scene loads. Its buttons
/// report to the service with a word.
class ServiceScreen : public Component {
public:
  using Listener = std::function<void(const std::string& word)>;

  /// The game's clock stands still meanwhile, as it would behind another application.
  bool holdsGame = false;

  static ServiceScreen& Open(std::string_view name, Listener listener);
  void SetText(std::string_view part, const std::string& text) const;

  void Report(const std::string& word);
  /// Closes the screen, and reports.
  void Answer(const std::string& word);

private:
  void OnEnabled() override;
  void OnDisabled() override;

  Listener listener;
  std::optional<Time::Hold> hold;
};
