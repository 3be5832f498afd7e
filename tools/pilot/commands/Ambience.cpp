// Sets the light and the look of the sea.
#include "../Pilot.h"
#include "ui/settings/MUI_data.h"
#include "world/scene/SceneBuilder.h"

namespace {

void ForceAmbience(Pilot&, Words& words) { SceneBuilder::forceNextLoadColorSetup = words.Enum<eColorSetupMaterial>(); }

void SetQuality(Pilot&, Words& words) {
  // The settings are loaded before the change, so that the value is put on top of the loaded ones.
  if (!MUI_data::ready) MUI_data::Load();
  MUI_data::SetFloat(eSlider::graphicsQuality, words.Float());
}

// The initialiser does the registering while the program starts up. The constant is only there to
// make it run.
const bool kRegistered = Pilot::AddCommands({
    {"ambience STYLE", "chooses the light of the next sea scene: midday, dark_storm...", ForceAmbience},
    {"graphics QUALITY", "sets the graphics quality, from 0 to 1", SetQuality},
});

}  // namespace
