/*
 * Writes the sentence to stderr, and adds a message box when that is no terminal.
 */
#include "engine/ShowProblem.h"

#include <SDL.h>
#include <unistd.h>

#include <cstdio>

void ShowProblem(const std::string& sentence) {
  std::fprintf(stderr, "%s\n", sentence.c_str());
  if (!isatty(STDERR_FILENO)) SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Galleonix", sentence.c_str(), nullptr);
}
