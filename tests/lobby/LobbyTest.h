#pragma once

#include "engine/render/Text.h"
#include "net/NetTest.h"
#include "net/session/MultiplayerSession.h"
#include "ui/text/Trl.h"
#include "ui/widgets/MUI_InputText.h"

/// Anne, logged in to a real server, in front of the game's own screens.
class LobbyTest : public NetTest {
public:
  static MultiplayerSession& Menu() { return *MultiplayerSession::instance; }

  /// "Name" or "Name/Child", anywhere on screen.
  static Object& Part(const std::string& path) {
    Object* part = Scene::Find("MUI_Camera")->Find("~" + path);
    if (!part) throw std::runtime_error("nothing on screen is called " + path);
    return *part;
  }

  static void Click(const std::string& path, int times = 1) {
    ASSERT_TRUE(Part(path).IsActive()) << path;
    for (int i = 0; i < times; ++i) Part(path).Send("Click");
  }

  static void Type(const std::string& path, const std::string& text) {
    Part(path).Require<MUI_InputText>().SetText(text);
  }

  /// Without the line breaks that wrapping has added; empty while hidden.
  static std::string TextOf(const std::string& path) {
    return Part(path).IsActive() ? Str::Join(Str::Words(Part(path).GetInChildren<Text>()->text), " ") : "";
  }

protected:
  void OpenMenu() {
    Scene::Load("MultiStart");
    RunFrames(3);
  }

  bool AwaitText(const std::string& path, const std::string& text) {
    return Settle([&] { return Str::Contains(TextOf(path), text); }, 10);
  }
};
