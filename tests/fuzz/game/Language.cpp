// A downloaded language file.
#include "engine/render/Text.h"
#include "engine/services/Prefs.h"
#include "fuzz/GameTarget.h"
#include "ui/text/MUI_setup_LineBreak.h"
#include "ui/text/Trl.h"

namespace {

// SetStage chooses the language code, on which the other methods rely. Take stores the input as
// that language's preference, loads it, and lays out the text of each known key in a throwaway
// label. Play then switches the language while a scene is up and measures its labels.
class LanguageTarget : public GameTarget {
public:
  LanguageTarget() : GameTarget(Author::ourselves) {}

  int StageCount() const override { return 2; }

  void SetStage(int stage) override {
    // Chinese is wrapped by other rules.
    code = stage == 0 ? "FR" : "CH";
    StartCareer();
    Trl::Reload();
    Trl::SetDownloadedLanguage("EN", true);
  }

  bool Take(std::string_view input) override {
    Prefs::SetString("loc" + code, input);
    Trl::SetLanguage(code, true, true, false);
    for (const std::string& line : Str::Split(input, '\n')) {
      // A line without an equals sign is taken whole as the key, because substr then runs to the
      // end.
      const std::string key = Str::Trim(line.substr(0, line.find('=')));
      if (Trl::Has(key)) Show(Trl::GetFormat(key, 7, "Anne", key));
    }
    return !input.empty();
  }

  /// The file arrives while the main menu shows.
  void Play(std::string_view) override {
    LoadScene("mainmenu");
    Trl::SetDownloadedLanguage(code, true);
    RunFrames(2);
    for (const Text* label : Scene::FindComponents<Text>(true)) label->LocalBounds();
    EmptyScene();
  }

private:
  static void Show(const std::string& text) {
    Object* label = Object::Create("Label");
    auto* shown = label->Add<Text>();
    auto* wrap = label->Add<MUI_setup_LineBreak>();
    // The text's length picks the wrapping options, so the same text is always wrapped the same
    // way. A length of 13 is 8 + 4 + 1: it removes line breaks, keeps single ones, justifies, and
    // leaves the first 13 % 3 = 1 breaks.
    const size_t style = text.size();
    wrap->removeLineBreaks = style & 1;
    wrap->removeSingleLineBreaks = style & 2;
    wrap->justifyLines = style & 4;
    wrap->leaveFirstNbreaks = int(style % 3);
    shown->text = text;
    wrap->BreakNow();
    shown->LocalBounds();
    label->Destroy();
    Scene::DestroyDoomed();
  }

  std::string code;
};

const bool kRegistered = FuzzTarget::Add<LanguageTarget>("language");

}  // namespace
