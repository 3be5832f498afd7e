/*
 * Runs a list of bake jobs in parallel and skips those whose recipe hash matches the ledger of the
 * last run and whose output still exists. Add gathers the jobs; Run then compares them with the
 * ledger, makes the stale ones on worker threads and writes a new ledger. The `fresh` flag links
 * these steps: a job that fails stays stale, gets no ledger line and is tried again next time.
 */
#include "Bakery.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <fstream>
#include <sstream>
#include <thread>

namespace fs = std::filesystem;

namespace {

/// One line for each baked file: the fingerprint of its recipe, a space and its path.
constexpr const char* kLedgerName = "ledger.txt";

}  // namespace

Bakery::Bakery(Path project, Path baked) : project(std::move(project)), baked(std::move(baked)) {}

void Bakery::Add(std::string output, std::string_view recipe, Maker make) {
  jobs.push_back({std::move(output), std::hash<std::string_view>{}(recipe), std::move(make)});
}

bool Bakery::Run() {
  fs::create_directories(baked);
  MarkFreshAndSweep();
  std::atomic<std::size_t> next = 0;
  {
    // The threads join at the end of this block, so the ledger is written only after the last job
    // has set its flag.
    std::vector<std::jthread> workers(std::max(1u, std::thread::hardware_concurrency()));
    for (std::jthread& worker : workers)
      worker = std::jthread([&] {
        // The shared counter hands each index to one worker, so no two threads touch the same job.
        for (std::size_t i = next++; i < jobs.size(); i = next++)
          if (!jobs[i].fresh) Make(jobs[i]);
      });
  }
  WriteLedger();
  return std::ranges::all_of(jobs, &Job::fresh);
}

void Bakery::MarkFreshAndSweep() {
  std::ifstream ledger(baked / kLedgerName);
  std::size_t fingerprint = 0;
  std::string output;
  // Skipping the space lets getline take the rest of the line, so a path may contain spaces.
  // Without a ledger the loop never runs and every job counts as stale.
  while (ledger >> fingerprint >> std::ws && std::getline(ledger, output)) {
    const auto job = std::ranges::find(jobs, output, &Job::output);
    if (job == jobs.end())
      fs::remove(baked / output);
    else
      job->fresh = job->fingerprint == fingerprint && fs::exists(baked / output);
  }
}

void Bakery::Make(Job& job) const {
  const Path file = baked / job.output;
  // Made under another name, so that an interrupted bake leaves no half file in the game's way.
  const Path draft = file.parent_path() / ("draft-" + file.filename().string());
  try {
    fs::create_directories(file.parent_path());
    job.make(draft);
    fs::rename(draft, file);
    job.fresh = true;
  } catch (const std::exception& failure) {
    fmt::print(stderr, "bake: error: {}: {}\n", job.output, failure.what());
  }
}

void Bakery::WriteLedger() const {
  std::ofstream ledger(baked / kLedgerName);
  for (const Job& job : jobs)
    if (job.fresh) ledger << job.fingerprint << ' ' << job.output << '\n';
}

std::vector<Bakery::Path> Bakery::Find(const Path& folder, std::string_view extension) {
  std::vector<Path> files;
  if (!fs::is_directory(folder)) return files;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
    if (entry.path().extension() == extension) files.push_back(entry.path());
  // Directory iteration has no fixed order.
  std::ranges::sort(files);
  return files;
}

std::string Bakery::Read(const Path& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw std::runtime_error("cannot read " + file.string());
  std::ostringstream text;
  text << in.rdbuf();
  return std::move(text).str();
}
