// The file is a header line, one record for each key, and a checksum of all before it:
//
//     galleonix-prefs 1
//     i 5 3 level120           type (i or s), bytes of the key, bytes of the value, then both
//     end 9f3c0a11d2e47b65
#include "engine/services/Prefs.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <fstream>
#include <sstream>
#include <utility>
#include <variant>

#include "engine/Engine.h"
#include "engine/services/Device.h"

namespace {

namespace fs = std::filesystem;
using Value = std::variant<int, std::string>;
using Entries = std::map<std::string, Value, std::less<>>;

// Part of the checksummed text. A file that begins in any other way counts as damaged.
constexpr std::string_view kHeader = "galleonix-prefs 1\n";
/// Of a file that is still being written; the id of the process follows.
constexpr const char* kFreshSuffix = ".new-";

/// FNV-1a.
std::string Trailer(std::string_view records) {
  // The bytes are read as unsigned, since a signed one above 127 would spread its sign over the
  // whole hash. The product wraps at 64 bits.
  uint64_t hash = 0xcbf29ce484222325;
  for (const unsigned char byte : records) hash = (hash ^ byte) * 0x100000001b3;
  // Padded to 16 digits, so that the trailer has 21 bytes whatever the hash; Decode cuts it off by
  // that size.
  return fmt::format("end {:016x}\n", hash);
}

// The sizes make escaping needless: a text may hold blanks and line breaks, as in "s 4 3 notea\nb"
// for the key "note" with the value "a\nb".
std::string Encode(const Entries& entries) {
  std::string text(kHeader);
  for (const auto& [key, value] : entries) {
    const int* number = std::get_if<int>(&value);
    const std::string bytes = number ? std::to_string(*number) : std::get<std::string>(value);
    text += fmt::format("{} {} {} {}{}\n", number ? 'i' : 's', key.size(), bytes.size(), key, bytes);
  }
  return text + Trailer(text);
}

// Takes a number and the blank after it off the front: "5 3 level120" gives 5 and leaves "3
// level120". On failure the text stays as it was.
std::optional<size_t> TakeSize(std::string_view& text) {
  const size_t blank = text.find(' ');
  const std::optional<int> size = Str::ParseInt(text.substr(0, blank));
  if (blank == text.npos || !size || *size < 0) return std::nullopt;
  text.remove_prefix(blank + 1);
  return *size;
}

bool TakeRecord(std::string_view& text, Entries& entries) {
  const bool isNumber = text.starts_with("i ");
  if (!isNumber && !text.starts_with("s ")) return false;
  text.remove_prefix(2);
  const std::optional<size_t> keySize = TakeSize(text);
  const std::optional<size_t> valueSize = TakeSize(text);
  // One byte must remain for the line break, hence >=. "level120\n" has 9 bytes and 5 + 3 is 8, so
  // it passes. Both sizes fit an int, so their sum cannot wrap.
  if (!keySize || !valueSize || *keySize + *valueSize >= text.size()) return false;

  const std::string key(text.substr(0, *keySize));
  const std::string_view bytes = text.substr(*keySize, *valueSize);
  text.remove_prefix(*keySize + *valueSize + 1);
  // A number that does not parse is read as 0 and does not spoil the file. Of two records with one
  // key the later wins.
  entries[key] = isNumber ? Value(Str::ParseInt(bytes).value_or(0)) : Value(std::string(bytes));
  return true;
}

// All or nothing: one bad record rejects the whole file. The size test comes first, because the
// subtraction below would wrap on a shorter text. The least that passes is 39 bytes, an 18-byte
// header and the trailer.
std::optional<Entries> Decode(std::string_view text) {
  const size_t trailerSize = Trailer("").size();
  if (text.size() < kHeader.size() + trailerSize || !text.starts_with(kHeader)) return std::nullopt;
  std::string_view records = text.substr(0, text.size() - trailerSize);
  if (!text.ends_with(Trailer(records))) return std::nullopt;

  records.remove_prefix(kHeader.size());
  Entries entries;
  while (!records.empty())
    if (!TakeRecord(records, entries)) return std::nullopt;
  return entries;
}

/// An open file whose every failure throws std::system_error.
class RawFile {
public:
  // Only the owner may read a file created here, and child processes do not inherit the
  // descriptor. When opening fails, the constructor throws and no destructor runs, so nothing is
  // closed.
  RawFile(const fs::path& path, int flags) : descriptor(Checked(open(path.c_str(), flags | O_CLOEXEC, 0600))) {}
  RawFile(const RawFile&) = delete;
  RawFile& operator=(const RawFile&) = delete;
  ~RawFile() { close(descriptor); }

  // The system may take fewer bytes than offered, so the rest is offered again until none is left.
  void Write(std::string_view bytes) const {
    while (!bytes.empty()) bytes.remove_prefix(Checked(write(descriptor, bytes.data(), bytes.size())));
  }
  void Sync() const { Checked(fsync(descriptor)); }

private:
  template <class Result>
  static Result Checked(Result result) {
    if (result < 0) throw std::system_error(errno, std::generic_category());
    return result;
  }

  int descriptor;
};

/// Removes the files that killed processes were writing.
void RemoveAbandonedFiles(const fs::path& file) {
  const std::string prefix = file.string() + kFreshSuffix;
  std::error_code ignored;
  for (const fs::directory_entry& entry : fs::directory_iterator(file.parent_path(), ignored)) {
    const std::string path = entry.path();
    // Other files give 0 and an unreadable number gives nothing; neither is above 0. That test
    // also matters to kill, which takes 0 and negative numbers for process groups.
    const std::optional<int> writer = path.starts_with(prefix) ? Str::ParseInt(path.substr(prefix.size())) : 0;
    // Signal 0 only asks whether the process exists. Any error but ESRCH, such as a lack of
    // permission, means it may still be writing.
    if (writer > 0 && kill(*writer, 0) != 0 && errno == ESRCH) fs::remove(path, ignored);
  }
}

class Store {
public:
  Store() {
    RemoveAbandonedFiles(file);
    Read();
    // Taken after Read, which may have moved the file away.
    lastWritten = LastWritten();
  }

  template <class T>
  const T* Find(std::string_view key) const {
    const auto found = entries.find(key);
    return found == entries.end() ? nullptr : std::get_if<T>(&found->second);
  }

  void Set(std::string_view key, Value value) {
    // A new entry starts as the integer 0. Without `added`, setting a new key to 0 would look like
    // no change and never be saved.
    const auto [entry, added] = entries.try_emplace(std::string(key));
    changed |= added || entry->second != value;
    entry->second = std::move(value);
  }

  /// The new state goes to a file of its own, which takes the old one's name once it is all on disk. What others have
  /// removed or spoilt meanwhile is written again.
  bool Save() {
    if (!changed && LastWritten() == lastWritten) return true;
    if (damaged && !SetAsideDamagedFile()) return false;
    // The process id keeps two running games from writing into one file, and tells
    // RemoveAbandonedFiles whose it was.
    const fs::path fresh = fmt::format("{}{}{}", file.string(), kFreshSuffix, getpid());
    try {
      fs::create_directories(file.parent_path());  // It may have been removed meanwhile.
      const RawFile out(fresh, O_WRONLY | O_CREAT | O_TRUNC);
      out.Write(Encode(entries));
      // Must precede the rename, or a power cut could leave the name on a file whose bytes never
      // reached the disk.
      out.Sync();
      fs::rename(fresh, file);
      // The rename itself lasts only once the folder is on disk as well.
      RawFile(file.parent_path(), O_RDONLY | O_DIRECTORY).Sync();
    } catch (const std::system_error& failure) {
      // Logged when the reason is new, so a game that saves often does not repeat itself.
      if (trouble != failure.code()) Log::Error("Prefs: cannot save {}: {}", file.string(), failure.code().message());
      trouble = failure.code();
      unlink(fresh.c_str());
      return false;
    }
    // Reached only when every step worked; after a failure the next Save therefore writes again.
    changed = false;
    lastWritten = LastWritten();
    trouble.clear();
    return true;
  }

  Entries entries;
  bool changed = false;
  // Stays true for the life of the Store, while `damaged` ends once the file has been moved.
  bool wereDamaged = false;
  std::error_code trouble;

private:
  void Read() {
    std::error_code unknown;
    // Only a file known to be missing means a fresh start. If that cannot be told, reading goes
    // on, and what fails to decode is treated as damaged.
    if (!fs::exists(file, unknown) && !unknown) return;
    std::ostringstream bytes;
    bytes << std::ifstream(file, std::ios::binary).rdbuf();
    if (std::optional<Entries> stored = Decode(bytes.str())) {
      entries = std::move(*stored);
    } else {
      damaged = wereDamaged = true;
      SetAsideDamagedFile();
    }
  }

  /// The same for every moment at which there is no file.
  fs::file_time_type LastWritten() const {
    std::error_code missing;
    return fs::last_write_time(file, missing);
  }

  bool SetAsideDamagedFile() {
    std::error_code failure;
    fs::path aside;
    // Finds the first free number, so earlier damaged files are kept: with .damaged-1 present, the
    // next is .damaged-2.
    for (int number = 1; aside.empty() || fs::exists(aside, failure); ++number)
      aside = fmt::format("{}.damaged-{}", file.string(), number);
    fs::rename(file, aside, failure);
    // While the file cannot be moved, Save refuses to write, as its rename would replace the
    // player's only copy.
    damaged = bool(failure);
    trouble = failure;
    if (damaged)
      Log::Error("Prefs: cannot save, as the unreadable {} is in the way: {}", file.string(), failure.message());
    else
      Log::Warning("Prefs: {} is damaged and has been set aside as {}", file.string(), aside.string());
    return !damaged;
  }

  fs::path file = Device::DataFolder() / "prefs";
  /// An unreadable file still lies under the name.
  bool damaged = false;
  fs::file_time_type lastWritten;
};

// Empty until first use and again after Reload.
std::optional<Store> loaded;

Store& TheStore() { return loaded ? *loaded : loaded.emplace(); }

int writesHeld = 0;
bool writeWaits = false;

}  // namespace

bool Prefs::HasKey(std::string_view key) { return TheStore().entries.contains(key); }

int Prefs::GetInt(std::string_view key, int fallback) {
  const int* value = TheStore().Find<int>(key);
  return value ? *value : fallback;
}

std::string Prefs::GetString(std::string_view key, std::string_view fallback) {
  const std::string* value = TheStore().Find<std::string>(key);
  return value ? *value : std::string(fallback);
}

void Prefs::SetInt(std::string_view key, int value) { TheStore().Set(key, value); }

void Prefs::SetString(std::string_view key, std::string_view value) { TheStore().Set(key, std::string(value)); }

void Prefs::DeleteKey(std::string_view key) {
  if (TheStore().entries.erase(std::string(key)) > 0) TheStore().changed = true;
}

void Prefs::DeleteAll() {
  TheStore().entries.clear();
  TheStore().changed = true;
}

bool Prefs::Save() {
  // With nothing loaded there is nothing to write. While writes are held, true means only
  // postponed; a later failure shows in Trouble().
  if (writesHeld == 0) return !loaded || loaded->Save();
  writeWaits = true;
  return true;
}

Prefs::OneWrite::OneWrite() { ++writesHeld; }

Prefs::OneWrite::~OneWrite() {
  // The count drops first, so that Save really writes. Of two nested holders the inner takes it
  // from 2 to 1 and writes nothing; the outer reaches 0 and writes once.
  if (--writesHeld == 0 && std::exchange(writeWaits, false)) Save();
}

bool Prefs::WereDamaged() { return TheStore().wereDamaged; }

std::error_code Prefs::Trouble() { return loaded ? loaded->trouble : std::error_code(); }

void Prefs::Reload() { loaded.reset(); }
