/*
 * Keeps the makers of fuzz targets by name, and turns a broken requirement into an abort, which
 * counts as a finding.
 */
#include "fuzz/FuzzTarget.h"

#include <iostream>
#include <map>

#include "engine/core/Log.h"

namespace {

// Targets register while constants in other source files are initialised, in no fixed order. A
// local static exists from its first use, whichever comes first.
std::map<std::string, FuzzTarget::Maker>& Makers() {
  static std::map<std::string, FuzzTarget::Maker> makers;
  return makers;
}

}  // namespace

bool FuzzTarget::Add(const std::string& name, Maker maker) { return Makers().emplace(name, std::move(maker)).second; }

std::unique_ptr<FuzzTarget> FuzzTarget::Make(const std::string& name) {
  if (!Makers().contains(name)) throw std::runtime_error("no target is called " + name);
  Log::SetPrintLevel(Log::Level::nothing);
  return Makers().at(name)();
}

void FuzzTarget::Require(bool holds, std::string_view what) {
  if (holds) return;
  // endl flushes the message before the abort.
  std::cerr << "Finding: " << what << std::endl;
  std::abort();
}

void FuzzTarget::RequireEqual(std::string_view a, std::string_view b, std::string_view what) {
  if (a != b) Require(false, fmt::format("{}\n{}\n{}", what, a, b));
}
