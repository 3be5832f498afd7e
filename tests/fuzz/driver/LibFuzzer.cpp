// fuzz-game --target=NAME [libFuzzer's own arguments] CASES
#include <algorithm>
#include <array>
#include <chrono>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <random>
#include <vector>

#include "fuzz/FuzzTarget.h"

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t maxSize);

namespace {

using Clock = std::chrono::steady_clock;

constexpr auto kStageTime = std::chrono::seconds(10);
constexpr std::array kAwkwardNumbers{"0",          "1",          "-1",          "2",         "3",    "4",     "-2",
                                     "100",        "255",        "1000",        "65536",     "0.0",  "-0.5",  "1e9",
                                     "2147483647", "2147483646", "-2147483648", "100000000", "3e38", "-3e38", "nan"};
constexpr int kSmallNumbers = 60;
constexpr int kMostNumbersChanged = 6;

/// libFuzzer ends by calling `exit`, which destroys this before the statics that the target still needs.
thread_local std::unique_ptr<FuzzTarget> target;

/// libFuzzer itself tries the kept cases on the first stage only, where some of them mean nothing.
std::vector<std::string> cases, casesDueOnStage;

void ReadCases(const std::filesystem::path& folder) {
  if (!is_directory(folder)) return;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    std::ifstream file(entry.path(), std::ios::binary);
    cases.emplace_back(std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>());
  }
}

/// The timer with which libFuzzer looks for hangs would otherwise cut a read from a socket short.
void ResumeCallsAfterAlarms() {
  struct sigaction onAlarm {};
  sigaction(SIGALRM, nullptr, &onAlarm);
  onAlarm.sa_flags |= SA_RESTART;
  sigaction(SIGALRM, &onAlarm, nullptr);
}

void TurnStages() {
  static int stage = -1;
  static Clock::time_point due;
  if (Clock::now() < due || !casesDueOnStage.empty()) return;
  stage = (stage + 1) % target->StageCount();
  target->SetStage(stage);
  casesDueOnStage = cases;
  due = Clock::now() + kStageTime;
}

/// Three quarters of the time go to playing.
void PlayIfDue(std::string_view input) {
  static Clock::time_point due;
  const Clock::time_point begun = Clock::now();
  if (begun < due) return;
  target->Play(input);
  due = Clock::now() + (Clock::now() - begun) / 3;
}

/// Nearly all of these formats are numbers between separators, which changes of single bytes would mostly just break.
void ChangeANumber(std::string& text, std::minstd_rand& dice) {
  constexpr std::string_view kDigits = "0123456789", kNumber = "0123456789.-";
  std::vector<size_t> starts;
  for (size_t at = text.find_first_of(kDigits); at != text.npos;) {
    starts.push_back(at - (at > 0 && text[at - 1] == '-'));
    at = text.find_first_of(kDigits, text.find_first_not_of(kNumber, at));
  }
  if (starts.empty()) return;
  const size_t start = starts[dice() % starts.size()];
  const std::string number =
      dice() % 3 == 0 ? std::to_string(dice() % kSmallNumbers) : kAwkwardNumbers[dice() % kAwkwardNumbers.size()];
  text.replace(start, text.find_first_not_of(kNumber, start) - start, number);
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int* argc, char*** argv) {
  constexpr std::string_view kOption = "--target=";
  FuzzTarget::Require(*argc > 1 && std::string_view((*argv)[1]).starts_with(kOption), "--target=NAME comes first");
  target = FuzzTarget::Make((*argv)[1] + kOption.size());
  if (target->StageCount() > 1) ReadCases((*argv)[*argc - 1]);
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  const std::string_view input(reinterpret_cast<const char*>(data), size);
  static std::once_flag once;
  std::call_once(once, ResumeCallsAfterAlarms);
  TurnStages();
  if (target->Take(input)) PlayIfDue(input);
  return 0;
}

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t maxSize, unsigned seed) {
  if (!casesDueOnStage.empty()) {
    size = casesDueOnStage.back().copy(reinterpret_cast<char*>(data), maxSize);
    casesDueOnStage.pop_back();
    return size;
  }
  std::minstd_rand dice(seed);
  if (dice() % 2 == 0) return LLVMFuzzerMutate(data, size, maxSize);
  std::string text(data, data + size);
  for (auto left = dice() % kMostNumbersChanged + 1; left > 0; --left) ChangeANumber(text, dice);
  return text.copy(reinterpret_cast<char*>(data), maxSize);
}
