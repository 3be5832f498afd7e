/*
 * Writes out a tune from XML as a flat list of timed notes. Arranger first gives each player an
 * index, then walks the verses bar by bar; in each bar a player with a pattern accompanies from
 * the chords, and one without plays the melody that BarReader parses. Both paths end in Add, which
 * turns eighths into seconds and adds small random differences. `barStart` runs on through all
 * verses, and `force` is set anew for each. Notes are stored by bar and then by player, so the
 * list is not sorted by time.
 */
#include "Score.h"

#include "Signal.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <iterator>
#include <map>
#include <optional>
#include <sstream>
#include <stdexcept>
#include <string>

namespace sound {
namespace {

constexpr int kMiddleC = 60;
constexpr int kOctave = 12;
constexpr int kFifth = 7;
// The index is the semitone above C, so E is at 4 and F at 5; the dots stand for the keys between
// the letters.
constexpr std::string_view kNaturals = "C.D.EF.G.A.B";  ///< each letter at its semitone
constexpr double kTimingSlipSeconds = 0.008;

std::vector<std::string> Words(const char* text) {
  std::istringstream stream(text);
  return {std::istream_iterator<std::string>(stream), {}};
}

int Semitone(char letter) {
  const size_t semitone = kNaturals.find(static_cast<char>(std::toupper(letter)));
  // The dots in the table can be found too, so a character that is no letter has to be refused
  // separately.
  if (!std::isalpha(letter) || semitone == std::string_view::npos)
    throw std::runtime_error(std::string("not a note: ") + letter);
  return static_cast<int>(semitone);
}

/// "D", "F#m" or "Bb".
struct Chord {
  // "F#m" gives 5 + 1 = 6 with a minor third, "Bb" gives 11 - 1 = 10. The root is not wrapped, so
  // "Cb" is -1; Keys brings it into range.
  explicit Chord(const std::string& name)
      : root(Semitone(name.at(0)) + (name.find('#') == 1) - (name.find('b') == 1)),
        third(name.ends_with('m') ? 3 : 4) {}

  int root;
  int third;
};

struct MelodyNote {
  std::optional<int> key;  ///< none for a rest
  double eighths;
};

/// Reads one bar in ABC notation: `^` `_` `=` before a letter; `,` `'`, a length and `/` after it.
class BarReader {
public:
  // Two sharps raise F and C, and -1 lowers B. The table is indexed by the natural's semitone, so
  // an entry holds in every octave.
  BarReader(std::string bar, int sharps) : text(std::move(bar)) {
    std::erase_if(text, [](char c) { return std::isspace(c); });
    const std::string_view order = sharps > 0 ? "FCGDAEB" : "BEADGCF";
    for (const char letter : order.substr(0, std::abs(sharps))) accidentals[Semitone(letter)] = sharps > 0 ? 1 : -1;
  }

  // Both calls move `at`, so they must run in this order; the braces guarantee it, where the
  // arguments of a function call would not.
  std::vector<MelodyNote> Notes() {
    std::vector<MelodyNote> notes;
    while (at < text.size()) notes.push_back({ReadKey(), ReadLength()});
    return notes;
  }

private:
  bool Take(char wanted) {
    // At the end of the bar `text[at]` is the null character, which matches nothing that is asked
    // for, so no bounds check is needed.
    const bool found = text[at] == wanted;
    at += found;
    return found;
  }

  std::optional<int> ReadKey() {
    if (Take('z')) return std::nullopt;
    std::optional<int> accidental;
    if (Take('^'))
      accidental = 1;
    else if (Take('_'))
      accidental = -1;
    else if (Take('='))
      accidental = 0;

    const int semitone = Semitone(text[at]);
    // Stays in force for later notes of the same letter in this bar. Lead makes a new reader for
    // each bar, which brings back the key signature.
    if (accidental) accidentals[semitone] = *accidental;
    // "C" is 60, "c" is 72 and "c'" is 84.
    int key = kMiddleC + semitone + accidentals[semitone] + (std::islower(text[at++]) ? kOctave : 0);
    while (Take('\'')) key += kOctave;
    while (Take(',')) key -= kOctave;
    return key;
  }

  double ReadLength() {
    // A single digit is read, then each slash halves: "3/" is 1.5 and "//" is 0.25.
    double eighths = std::isdigit(text[at]) ? text[at++] - '0' : 1;
    while (Take('/')) eighths /= 2;
    return eighths;
  }

  std::string text;
  size_t at = 0;
  std::array<int, kOctave> accidentals{};
};

/// Writes out a tune's verses, one after the other, for those who play in each.
class Arranger {
public:
  explicit Arranger(pugi::xml_node tune)
      : tune(tune),
        barEighths(tune.attribute("bar").as_int(8)),
        beatEighths(tune.attribute("beat").as_int(2)),
        eighthSeconds(60 / tune.attribute("tempo").as_double(100) / beatEighths),
        swing(tune.attribute("swing").as_double(0.5)) {}

  // Seats come first, because Add looks up each player's index. Run this once per Arranger, since
  // the score and `barStart` only grow.
  Score Arrange() {
    for (const pugi::xml_node player : tune.children("Player")) Seat(player);
    for (const pugi::xml_node verse : tune.children("Verse")) PlayVerse(verse);
    return score;
  }

private:
  void Seat(pugi::xml_node player) {
    seats[player] = static_cast<int>(score.players.size());
    // A pan of -1 becomes 1, 0 becomes 64 and 1 becomes 127.
    score.players.push_back({.program = player.attribute("program").as_int(),
                             .drums = !player.attribute("drum").empty(),
                             .volume = player.attribute("volume").as_int(100),
                             .pan = 64 + static_cast<int>(63 * player.attribute("pan").as_float())});
  }

  pugi::xml_node Find(const char* kind, const std::string& name) const {
    const pugi::xml_node found = tune.find_child_by_attribute(kind, "name", name.c_str());
    if (!found) throw std::runtime_error(std::string("unknown ") + kind + " " + name);
    return found;
  }

  void PlayVerse(pugi::xml_node verse) {
    const pugi::xml_node strain = Find("Strain", verse.attribute("strain").value());
    const std::vector<std::string> chords = Words(strain.attribute("chords").value());
    const std::vector<std::string> playing = Words(verse.attribute("players").value());
    force = verse.attribute("force").as_double(1);
    std::istringstream melody(strain.text().get());
    // The chords decide how many bars there are; melody beyond them is not read. If the melody
    // ends early, `bar` stays empty and Lead throws for its length.
    for (const std::string& barChords : chords) {
      std::string bar;
      std::getline(melody, bar, '|');
      for (const std::string& name : playing) {
        const pugi::xml_node player = Find("Player", name);
        if (player.attribute("pattern"))
          Accompany(player, barChords);
        else
          Lead(player, bar);
      }
      barStart += barEighths;
    }
  }

  void Lead(pugi::xml_node player, const std::string& bar) {
    double at = 0;
    for (const MelodyNote& note : BarReader(bar, tune.attribute("sharps").as_int()).Notes()) {
      // Lengths are whole numbers halved a few times, which a double holds exactly, so this test
      // and the one for the bar's length can compare for equality.
      const bool onBeat = std::fmod(at, beatEighths) == 0;
      if (note.key) Add(player, *note.key, at == 0 ? 102 : onBeat ? 94 : 80, at, note.eighths);
      at += note.eighths;
    }
    if (at != barEighths) throw std::runtime_error("a bar has the wrong length: " + bar);
  }

  /// Plays a pattern whose steps share the bar evenly. "D/A" changes chord halfway.
  void Accompany(pugi::xml_node player, const std::string& barChords) {
    const std::string pattern = player.attribute("pattern").value();
    // In a bar of 8 eighths, a pattern of 16 steps has steps of half an eighth.
    const double stepEighths = barEighths / static_cast<double>(pattern.size());
    const size_t slash = barChords.find('/');
    const Chord first(barChords.substr(0, slash));
    const Chord second(slash == std::string::npos ? barChords : barChords.substr(slash + 1));
    for (size_t step = 0; step < pattern.size(); ++step) {
      // Dashes lengthen the step before them: in "C---R---" each note lasts four steps. With
      // nothing but dashes left, the note is held to the end of the bar.
      const size_t end = std::min(pattern.find_first_not_of('-', step + 1), pattern.size());
      // Chosen where the step starts, so a note held across the middle keeps the first chord.
      const Chord& chord = 2 * step < pattern.size() ? first : second;
      const int velocity = std::isupper(pattern[step]) ? 96 : 64;
      for (const int key : Keys(player, pattern[step], chord))
        Add(player, key, velocity, stepEighths * static_cast<double>(step),
            stepEighths * static_cast<double>(end - step));
    }
  }

  // `near` maps any root or chord tone to 55..66. A C major chord becomes 60, 64 and 55, while the
  // single notes `F`, `L` and `O` are counted from the root and may leave that range.
  static std::vector<int> Keys(pugi::xml_node player, char step, const Chord& chord) {
    // Chords stay within the octave around middle C, so that their voices move by small steps.
    const auto near = [](int semitone) { return kMiddleC - 5 + (semitone + 5 + kOctave) % kOctave; };
    const int root = near(chord.root);
    switch (std::toupper(step)) {
      case 'R': return {root};
      case 'T': return {root + chord.third};
      case 'F': return {root + kFifth};
      case 'L': return {root + kFifth - kOctave};
      case 'O': return {root + kOctave};
      case 'C': return {root, near(chord.root + chord.third), near(chord.root + kFifth)};
      case 'X': return {player.attribute("drum").as_int()};
      // A dash must add nothing itself, as the step before it already lasts through it.
      case '.':
      case '-': return {};
      default: throw std::runtime_error(std::string("not a pattern step: ") + step);
    }
  }

  /// When an eighth of the bar sounds. In a tune that swings, the first half of each beat is the longer one.
  double Seconds(double eighth) const {
    // With a swing of 2/3, the middle of a beat sounds two thirds of the way through it; 0.5
    // leaves the time even.
    const double beat = std::floor(eighth / beatEighths);
    const double part = eighth / beatEighths - beat;
    const double swung = part < 0.5 ? part * 2 * swing : 1 - (1 - part) * 2 * (1 - swing);
    return (barStart + (beat + swung) * beatEighths) * eighthSeconds;
  }

  /// No two notes of a live band are quite alike, or quite together.
  void Add(pugi::xml_node player, int key, int velocity, double at, double eighths) {
    const double held = player.attribute("hold").as_double(0.94);
    const double start = Seconds(at);
    // The floor of 1 matters because MIDI takes a note-on with velocity 0 as a note-off.
    const int touch = static_cast<int>(velocity * force) + static_cast<int>(6 * chance.Signed());
    score.notes.push_back({.player = seats.at(player),
                           .key = key + kOctave * player.attribute("octave").as_int(),
                           .velocity = std::clamp(touch, 1, 127),
                           .start = start + kTimingSlipSeconds * chance.Unit(),
                           .length = (Seconds(at + eighths) - start) * held - kTimingSlipSeconds});
  }

  pugi::xml_node tune;
  int barEighths;
  // Must stay declared above `eighthSeconds`, whose initialiser divides by it. At a tempo of 120
  // with 2 eighths to the beat, an eighth lasts 0.25 seconds.
  int beatEighths;
  double eighthSeconds;
  double swing;         ///< the share of a beat that its first half takes
  double force = 1;     ///< of the verse
  double barStart = 0;  ///< eighths
  std::map<pugi::xml_node, int> seats;
  // The fixed seed gives the same tune the same notes each time.
  Chance chance{1768};
  Score score;
};

}  // namespace

Score Score::Read(pugi::xml_node tune) { return Arranger(tune).Arrange(); }

}  // namespace sound
