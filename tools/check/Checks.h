#pragma once

/// The things that the content check proves. A check reports each mistake with `Log::Error`.
namespace Checks {

/// Returns true, so that a source file can call it in the initialiser of a constant.
bool Add(const char* name, void (*check)());

}  // namespace Checks
