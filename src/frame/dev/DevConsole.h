#pragma once

#include "engine/Engine.h"

/// The developer's on-screen log. Any code may write to it; lines written before a console exists
/// wait in a small buffer. F1 wipes it.
class DevConsole : public Component {
public:
  Ref<Text> textUI;  ///< Holds the lines and their style, in pixels. They are drawn over everything.
  bool outputToGUI = true;
  bool outputToDebugLog = true;
  std::vector<std::string> filterLogPrefixes;  ///< When any are given, only such lines are taken.

  static void Log(const std::string& text);
  /// Replaces the first line on screen.
  static void SetLogLine(const std::string& text);
  static void Clear();
  static bool IsLogging();

  void OnCreated() override;
  void Start() override;
  void Update() override;
  void OnOverlay() override;

private:
  static Text* ShownText();
  void Take(const std::string& entry);
  std::string BreakToScreenWidth(const std::string& entry);
  void ClipToScreenHeight();

  static inline Ref<DevConsole> instance;
  static inline std::string startText;
};
