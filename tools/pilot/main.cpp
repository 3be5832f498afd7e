// The pilot plays the real game, through its real input, from a script.
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstring>
#include <fstream>
#include <iostream>
#include <sstream>

#include "Pilot.h"
#include "Survey.h"
#include "Target.h"
#include "engine/Sandbox.h"
#include "engine/render/Graphics.h"
#include "engine/services/Prefs.h"

namespace {

constexpr const char* kUsage = R"(Usage: pilot [options] SCRIPT|- [-- game options]

  --data DIR       the data folder; by default a new one, removed afterwards
  --size WxH       the screen; 1280x720
  --seed N         for the random generator; 1
  --save FILE      start with this saved game
  --no-render      draw nothing, and skip screenshots
  --real-time      keep to the wall clock, as pilots that meet on a server must
  --scene NAME     start there rather than in "start"
  --content DIR    lay this folder over the game's content
  --env NAME=VALUE set an environment variable, such as GALLEONIX_BUILD=android
  --fail-shot FILE save a screenshot if the script fails
  --survey DIR     print faults of layout after each command, and save there a picture of each new screen
  --language CODE  play in ES or another language; the script's English texts find their translations

A script has one command a line. It may begin with "options ..." lines, and can "include FILE".
TIME is frames, or seconds as "1.5s". TARGET is a quoted text or an object path, which may skip
levels. POINT is a target, or two fractions of the screen from its bottom left.

)";

/// A game process that ends with this asks for another, which goes on after its next `restart`.
constexpr int kRestartStatus = 75;

// What the command line and the script's own "options" lines ask for. Both are read into the same
// object, so a later single value replaces an earlier one, while content folders and game
// arguments add up.
struct Options {
  std::string script, data, save, failShot, survey, language, scene = "start";
  std::vector<std::string> content;
  App::Options app{.display = App::Display::offscreen, .arguments = {"galleonix"}};
  int seed = 1;
  bool realTime = false;

  // Takes its words by value, so the caller's reading position stays put; ReadOne takes them by
  // reference, because each option must also consume the values that follow it.
  void Read(Words words) {
    while (!words.AtEnd()) ReadOne(words);
  }

  void ReadOne(Words& words) {
    const std::string option = words.Text();
    const std::map<std::string, std::string*> texts{{"--data", &data},     {"--save", &save},
                                                    {"--scene", &scene},   {"--fail-shot", &failShot},
                                                    {"--survey", &survey}, {"--language", &language}};
    if (texts.contains(option)) {
      *texts.at(option) = words.Text();
    } else if (option == "--size") {
      // "1280x720" becomes "1280 720", which reads as two whole numbers.
      Words size(Str::Replace(words.Text(), "x", " "));
      app.width = size.Int();
      app.height = size.Int();
    } else if (option == "--seed") {
      seed = words.Int();
    } else if (option == "--no-render") {
      app.display = App::Display::none;
    } else if (option == "--real-time") {
      realTime = true;
    } else if (option == "--content") {
      content.push_back(words.Text());
    } else if (option == "--env") {
      const std::string assignment = words.Text();
      // Splits at the first equals sign, so A=b=c sets A to "b=c". It takes effect at once, before
      // the game opens, and forked lives inherit it.
      const size_t equals = assignment.find('=');
      setenv(assignment.substr(0, equals).c_str(), assignment.substr(equals + 1).c_str(), true);
    } else if (option == "--") {
      while (!words.AtEnd()) app.arguments.push_back(words.Text());
    } else if (script.empty() && !option.starts_with("--")) {
      // The first bare word is the script, and a lone "-" counts as one. A second bare word falls
      // through to the error.
      script = option;
    } else {
      throw PilotFailure(fmt::format("\"{}\" is no option; try --help", option));
    }
  }
};

void InstallSave(const std::string& file) {
  const std::ifstream stream(file);
  if (!stream) throw PilotFailure(file + " cannot be read");
  std::ostringstream text;
  text << stream.rdbuf();
  Prefs::SetString("SaveGame", Str::Trim(text.str()));
}

/// One life of the game, from the given line to the script's end or the next restart.
int Fly(const Options& options, const std::vector<ScriptLine>& script, size_t firstLine) {
  Pilot pilot;
  pilot.realTime = options.realTime;
  // A killed game leaves by _exit, without App::Close, exit handlers or flushing; an orderly
  // restart closes first. Both end with the same status, so the parent carries on alike.
  pilot.restart = [](bool killed) {
    if (killed) _exit(kRestartStatus);
    App::Close();
    std::exit(kRestartStatus);
  };
  // Until the first command runs, a failure is reported against the script as a whole.
  std::string place = options.script;
  try {
    for (const std::string& folder : options.content) Content::Mount(folder);
    App::Open(options.app);
    // Only the first life gets the save; installing it again would overwrite what an earlier life
    // left under that key.
    if (firstLine == 0 && !options.save.empty()) InstallSave(options.save);
    if (!options.language.empty()) Survey::PlayIn(options.language);
    Scene::Load(options.scene);
    Survey survey(options.survey);
    for (size_t line = firstLine; line < script.size(); ++line) {
      place = fmt::format("{}: {}", script[line].place, script[line].text);
      pilot.Run(Words(script[line].text));
      if (!options.survey.empty()) survey.Look(pilot, line);
    }
    App::Close();
    pilot.Run(Words("wait 0"));
    return EXIT_SUCCESS;
  } catch (const std::exception& problem) {
    // The evidence is gathered before App::Close, while the game is still open.
    PrintScreenContents();
    if (!options.failShot.empty()) Graphics::SaveScreenshot(options.failShot);
    fmt::print(stderr, "FAILED {}: {}\n", place, problem.what());
    App::Close();
    return EXIT_FAILURE;
  }
}

bool IsRestart(const ScriptLine& line) { return Words(line.text).Take("restart"); }

/// The game's state is process-wide, so a script that restarts it runs each life in a child process.
int FlyWithRestarts(const Options& options, const std::vector<ScriptLine>& script) {
  // Lives in the parent across all restarts. A child leaves through std::exit, which destroys no
  // locals, so its copy is never torn down under the next life.
  const Sandbox sandbox(options.data, options.seed);
  if (std::ranges::none_of(script, IsRestart)) return Fly(options, script, 0);
  for (size_t line = 0;;) {
    const pid_t parent = getpid(), child = fork();
    if (child == 0) {
      // The death signal covers only a parent that dies after this call. Comparing getppid with
      // the id noted before the fork catches one that died earlier.
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      std::exit(getppid() == parent ? Fly(options, script, line) : EXIT_FAILURE);
    }
    int status = 0;
    if (child < 0 || waitpid(child, &status, 0) < 0) throw PilotFailure("the game cannot be started");
    // A scripted kill doesn't land here, since it exits with a status rather than dying by a
    // signal.
    if (WIFSIGNALED(status)) throw PilotFailure(fmt::format("the game crashed: {}", strsignal(WTERMSIG(status))));
    // Any other status is final. After a restart, the search resumes where this life began: with
    // `restart` at index 4, the loop leaves line at 5, where the next life starts.
    if (WEXITSTATUS(status) != kRestartStatus) return WEXITSTATUS(status);
    while (!IsRestart(script.at(line++))) continue;
  }
}

}  // namespace

int main(int argc, char** argv) {
  try {
    std::string commandLine;
    // Quoting keeps an argument with spaces in one piece and lets the same word reader serve
    // command line and script.
    for (int i = 1; i < argc; ++i) commandLine += fmt::format("\"{}\" ", argv[i]);
    if (argc == 1 || Str::Contains(commandLine, "\"--help\"")) {
      fmt::print("{}{}", kUsage, Pilot::CommandHelp());
      return EXIT_SUCCESS;
    }
    Options options;
    options.Read(Words(commandLine));
    std::ifstream file(options.script);
    std::vector<ScriptLine> script = ReadScript(options.script == "-" ? std::cin : file, options.script);
    // Applied and removed before the first life, so the indices used for restarts count only real
    // commands. Being read after the command line, these lines win over it.
    std::erase_if(script, [&](const ScriptLine& line) {
      Words words(line.text);
      if (!words.Take("options")) return false;
      options.Read(words);
      return true;
    });
    // Into a pipe, stdout would be fully buffered: a fork could duplicate pending text and _exit
    // would lose it.
    setvbuf(stdout, nullptr, _IOLBF, 0);
    return FlyWithRestarts(options, script);
  } catch (const std::exception& problem) {
    // Catches what happens outside a life, such as a bad option or a crashed child; Fly reports
    // its own script failures.
    fmt::print(stderr, "FAILED: {}\n", problem.what());
    return EXIT_FAILURE;
  }
}
