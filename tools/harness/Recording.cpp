/*
 * Makes OpenAL Soft write its output to a wave file, through a configuration file written beside
 * it.
 */
#include "Recording.h"

#include <cstdlib>
#include <fstream>

void PlayIntoFile(const std::string& file) {
  const std::string configuration = file + ".conf";
  std::ofstream(configuration) << "[general]\ndrivers=wave\nchannels=stereo\nsample-type=float32\n[wave]\nfile=" << file
                               << '\n';
  setenv("ALSOFT_CONF", configuration.c_str(), 1);
  // This variable would override the drivers chosen above.
  unsetenv("ALSOFT_DRIVERS");
}
