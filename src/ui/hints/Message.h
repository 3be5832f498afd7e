#pragma once

#include "engine/Engine.h"

/// The line of news at the top of the sea screen. In port it waits while a window is open. Outside that scene its
/// operations do nothing.
class Message : public Component {
public:
  static inline Ref<Message> inst;

  Ref<Text> text;
  Ref<Object> bkg;

  /// The text is shown as given; the default is as good as until `Hide`.
  static void Show(std::string_view line, float seconds = kUntilHidden);
  /// A standing order, renewed for as long as it holds; an empty one ends it. It waits for news that still shows.
  static void Remind(std::string_view line, float seconds = kUntilHidden);
  static void Hide();
  /// Takes back that line, unless other news has replaced it.
  static void Hide(std::string_view line);
  /// Lifts the line out of the HUD, which the spyglass hides, and puts it back.
  static void ScopeOn();
  static void ScopeOff();

private:
  static constexpr float kUntilHidden = 10000;

  void OnCreated() override;
  void LateUpdate() override;
  void FitBackground();
  void Write(std::string_view line, float seconds);
  bool ShowsNews() const;
  void Switch(bool on);
  bool IsCovered() const;

  Ref<Object> myParent;
  std::string shown;                ///< As it was given.
  std::vector<std::string> missed;  ///< News that came during a boarding fight, which switches this object off.
  /// When the line goes.
  double time = 30000;
  bool isNews = false;
  bool updateBkg = false;
};
