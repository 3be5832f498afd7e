#pragma once

#include <string>
#include <vector>

struct Server;

/// Something that only the operator can do: `galleonix-server NAME ARGUMENTS`. It runs in a process of
/// its own, in one transaction, whether or not the server is up. To refuse, throw.
struct Command {
  /// One for each word of the usage after the name; those left out are empty.
  using Arguments = std::vector<std::string>;

  const char* usage;  ///< "grant EMAIL ITEM [NOTE]"
  const char* help;
  void (*run)(Server& server, const Arguments& arguments);

  /// Returns true, so that a source file can call it in the initialiser of a constant.
  static bool Add(std::initializer_list<Command> commands);
  static std::vector<Command>& All();
};
