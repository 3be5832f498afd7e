/*
 * Shares one Sound per file for the whole run, reading only the file's header.
 */
#include "engine/audio/Sound.h"

#include <sndfile.hh>

#include "engine/Engine.h"

std::shared_ptr<Sound> Sound::Load(std::string_view name) {
  static std::map<std::string, std::shared_ptr<Sound>> loaded;
  const std::optional<std::string> file = Content::Locate("sounds/" + std::string(name) + ".ogg");
  if (!file) return nullptr;

  std::shared_ptr<Sound>& sound = loaded[*file];
  if (sound) return sound;
  const SndfileHandle header(*file);
  if (header.error()) return nullptr;
  // Stored only once the header was readable, so after a failure the next call tries again.
  sound = std::make_shared<Sound>();
  *sound = {std::string(name), *file, float(header.frames()) / float(header.samplerate())};
  return sound;
}
