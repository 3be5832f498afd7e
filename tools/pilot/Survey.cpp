/*
 * Checks the texts on the screen for layout faults, takes a picture of each new screen, and
 * translates the English captions that scripts use. Look prints each fault once and knows a screen
 * by the paths of its buttons. PlayIn switches the language and fills the glossary, which all
 * surveys share and which Wordings searches, so it has to run before Wordings can find
 * translations.
 */
#include "Survey.h"

#include "Pilot.h"
#include "Target.h"
#include "engine/render/Graphics.h"
#include "engine/render/Screen.h"
#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "frame/config/GameConfig.h"
#include "ui/text/Trl.h"

namespace {

constexpr float kSmallestLinePixels = 15;
/// The share of a line's height, above and below, that its letters seldom reach.
constexpr float kLeading = 0.2f;
/// A window that has just opened takes this long to fill and fit its texts.
constexpr int kSettleFrames = 4;
constexpr int kQuotedCharacters = 40;

/// English texts and their translations.
std::vector<std::pair<std::string, std::string>> glossary;

// Names the object by the last 4 steps of its path at most, and quotes the first 40 characters.
std::string Quote(const Caption& caption) {
  const Object& object = *caption.text->object;
  const std::vector<std::string> steps = Str::Words(object.Path(), "/");
  const std::vector<std::string> lastSteps(steps.end() - std::min<ptrdiff_t>(4, std::ssize(steps)), steps.end());
  return fmt::format("{} \"{}\"", Str::Join(lastSteps, "/"),
                     Str::Slice(OneLine(caption.text->text), 0, kQuotedCharacters));
}

// A word such as "tSail" is taken for a text key that was never looked up, and "{0" for a value
// that was never filled in.
bool IsRaw(const std::string& word) {
  const bool key = word.size() > 2 && word[0] == 't' && word[1] >= 'A' && word[1] <= 'Z';
  return key || Str::Contains(word, "{0") || Str::Contains(word, "{1");
}

/// Rules, carets and tooltips are meant to lie on other texts.
bool IsDrawnOverText(const Caption& caption) {
  const Text& text = *caption.text;
  return Str::Contains(text.text, "___") || text.text == "|" || text.object->Path().ends_with("Tooltip/Text");
}

bool LeavesScreen(const Caption& caption) {
  const Vec2 slack(caption.lineHeight * kLeading);
  return glm::any(glm::lessThan(caption.min, -slack)) ||
         glm::any(glm::greaterThan(caption.max, Screen::Size() + slack));
}

// The shared size is negative where the two lie apart. Two lines of 30 pixels must share more than
// 12 in height, and more than 1 in width.
bool Overlap(const Caption& one, const Caption& other) {
  const Vec2 shared = glm::min(one.max, other.max) - glm::max(one.min, other.min);
  return shared.x > 1 && shared.y > (one.lineHeight + other.lineHeight) * kLeading;
}

/// Tells one screen from another.
std::set<std::string> Buttons() {
  std::set<std::string> paths;
  for (const Clickable& each : Clickables()) paths.insert(each.object->Path());
  return paths;
}

/// The longest stretch of a text that no value is filled into.
std::string FixedPart(const std::string& text) {
  const std::vector<std::string> parts = Str::Words(text, "{}");
  return parts.empty() ? text : OneLine(std::ranges::max(parts, {}, &std::string::size));
}

}  // namespace

std::vector<std::string> Survey::Faults() {
  std::vector<std::string> faults;
  std::vector<Caption> captions = Captions();
  std::erase_if(captions, IsDrawnOverText);
  for (size_t i = 0; i < captions.size(); ++i) {
    const Caption& caption = captions[i];
    if (caption.lineHeight < kSmallestLinePixels) {
      faults.push_back(fmt::format("tiny ({:.0f} px): {}", caption.lineHeight, Quote(caption)));
    }
    if (std::ranges::any_of(Str::Words(caption.text->text), IsRaw)) faults.push_back("raw: " + Quote(caption));
    if (!caption.scrolls && LeavesScreen(caption)) faults.push_back("off the screen: " + Quote(caption));
    // Compares only with earlier captions, so each pair is reported once.
    for (size_t k = 0; k < i; ++k) {
      if (!Overlap(caption, captions[k])) continue;
      faults.push_back(fmt::format("overlap: {} and {}", Quote(caption), Quote(captions[k])));
    }
  }
  return faults;
}

void Survey::Look(Pilot& pilot, size_t scriptLine) {
  const auto isKnown = [this](const std::string& fault) { return reported.contains(fault); };
  // Leaves early, without running a frame, when neither the faults nor the buttons are new.
  if (std::ranges::all_of(Faults(), isKnown) && pictured.contains(Buttons())) return;
  pilot.RunFrames(kSettleFrames);
  // Looks afresh, because faults seen before the texts were fitted may be gone.
  for (const std::string& fault : Faults()) {
    if (reported.insert(fault).second) fmt::print("layout {}\n", fault);
  }
  // The screen is noted even without graphics, so that the early return works there too.
  if (!pictured.insert(Buttons()).second || !Graphics::IsOpen()) return;
  std::filesystem::create_directories(folder);
  Graphics::SaveScreenshot(fmt::format("{}/{:03}.png", folder, scriptLine));
}

// Works in two passes: while English is set, each entry pairs the English text with its key; once
// the language is switched, the key is replaced by the translation's fixed part.
void Survey::PlayIn(const std::string& language) {
  glossary.clear();
  Trl::SetLanguage("EN");
  for (const std::string& line : Str::Split(GameConfig::GetLanguageData("EN"), '\n')) {
    const std::string key(Str::Trim(line.substr(0, line.find('='))));
    if (Trl::Has(key)) glossary.emplace_back(OneLine(Trl::Get(key)), key);
  }
  Trl::SetLanguage(language);
  // Or the first word from a server would switch the game to the device's language.
  Prefs::SetInt("loc" + Trl::GetSystemLanguageID() + "_available", 1);
  for (auto& [english, translation] : glossary) translation = FixedPart(Trl::Get(translation));
  // Without entries, Wordings returns just the text it was given.
  if (language == "EN") glossary.clear();
}

// The English text itself comes first in either list. Translations of exactly this text win; only
// when there are none do the looser matches count, where the text is part of an original or is an
// original with its values filled in.
std::vector<std::string> Survey::Wordings(const std::string& english) {
  std::vector<std::string> exact{english}, loose{english};
  for (const auto& [original, translation] : glossary) {
    if (original == english) exact.push_back(translation);
    const bool filledIn = Str::Contains(original, "{") && Str::Contains(english, FixedPart(original));
    if (filledIn || Str::Contains(original, english)) loose.push_back(translation);
  }
  return exact.size() > 1 ? exact : loose;
}
