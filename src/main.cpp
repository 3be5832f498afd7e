#include <cstdlib>
#include <ctime>

#include "engine/App.h"
#include "engine/ShowProblem.h"
#include "engine/core/Random.h"
#include "engine/scene/Scene.h"

int main(int argc, char** argv) {
  try {
    Random::Seed(int(std::time(nullptr)));
    App::Open({.title = "Galleonix", .arguments = {argv, argv + argc}});
    Scene::Load("start");
    App::Run();
    App::Close();
    return 0;
  } catch (const std::exception& problem) {
    ShowProblem(std::string("Galleonix cannot run: ") + problem.what());
    std::_Exit(1);
  }
}
