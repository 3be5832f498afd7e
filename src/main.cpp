/*
 * Answers a command line that asks for something and exits without opening the application, or
 * else opens the engine, loads the first scene and loops until the game ends.
 */
#include <cstdio>
#include <cstdlib>
#include <ctime>

#include "engine/App.h"
#include "engine/ShowProblem.h"
#include "engine/core/Random.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/Window.h"
#include "engine/scene/Scene.h"
#include "frame/startup/CommandLine.h"
#include "ui/settings/DisplayChoice.h"

int main(int argc, char** argv) {
  try {
    const std::vector<std::string> arguments{argv, argv + argc};
    if (const std::string answer = CommandLine::Answer(arguments); !answer.empty()) {
      std::fputs(answer.c_str(), stdout);
      return 0;
    }
    Random::Seed(int(std::time(nullptr)));
    App::Open({.title = "Galleonix", .arguments = arguments});
    // Without the texture the start simply goes on, and no icon is set.
    if (const auto icon = Texture::Load("galleonix")) Window::Shown()->SetIcon(*icon);
    Scene::Load("start");
    App::Run();
    DisplayChoice::Current().SaveResolutionToPrefs();  // It opens where it was left.
    App::Close();
    return 0;
  } catch (const std::exception& problem) {
    ShowProblem(std::string("Galleonix cannot run: ") + problem.what());
    // Skips static destructors and exit handlers, because the failure may have left the engine
    // half open.
    std::_Exit(1);
  }
}
