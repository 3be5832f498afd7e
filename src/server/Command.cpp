/*
 * Gathers commands in one list, made on first use, so that constants in other files can add to it
 * during startup.
 */
#include "server/Command.h"

bool Command::Add(std::initializer_list<Command> commands) {
  All().insert(All().end(), commands);
  return true;
}

std::vector<Command>& Command::All() {
  static std::vector<Command> all;
  return all;
}
