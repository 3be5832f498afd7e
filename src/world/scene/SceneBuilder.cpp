/*
 * Brings up a sea scene behind a fade. OnCreated loads templates, ship data and the ambience
 * table, which StartYielded needs when it picks a row by a forced colour setup or by the clock.
 * ApplyAmbient spreads that row over the static state of weather, water and gulls, the lights and
 * the sky. The mission then starts in two halves, with physics steps between them.
 */
#include "world/scene/SceneBuilder.h"

#include <utility>

#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "sea/MatchQueries.h"
#include "sea/ambience/Seagull.h"
#include "sea/controller/Mission_UI.h"
#include "state/Player.h"
#include "state/factions/Party.h"
#include "state/fleet/ShipData.h"
#include "ui/colour/Window_CustomColorFX.h"
#include "ui/hints/IngameUI.h"
#include "ui/hints/ShowHint.h"
#include "ui/settings/MUI_data.h"
#include "ui/widgets/MUI_Fade.h"
#include "world/quality/Quality.h"
#include "world/sky/SkyBuilder.h"
#include "world/weather/Weather.h"

COMPONENT(SceneBuilder, FIELDS(loadingFont, sky, specular, Map_UI));

namespace {

constexpr float kFadeSeconds = 3, kPreviewFadeSeconds = 0.5f;
constexpr int kHintCycle = 35;
constexpr int kFirstTownArea = 100, kFirstSeaArea = 200;
constexpr float kOpenWorldVisibility = 1.5f;

constexpr int kHoursInDay = 24;
using HourTable = std::array<int, kHoursInDay>;
// The index is the hour and the value a row of the ambience table. At 9 o'clock this gives row 8,
// the dry table below row 2; at 13 both give row 0.
constexpr HourTable ambientByHour{10, 3, 3, 6, 6, 7, 7, 2, 2, 8, 8, 9, 9, 0, 0, 0, 1, 1, 1, 1, 4, 4, 4, 10};
/// For those who have switched the rain off.
constexpr HourTable ambientByHourC{10, 3, 3, 3, 3, 7, 7, 2, 2, 2, 2, 0, 0, 0, 0, 0, 1, 1, 1, 1, 4, 4, 4, 10};

constexpr int kStormAmbient = 5;
constexpr int kFirstStormHour = 6, kLastStormHour = 21;
// A storm day must also divide by four, so the first is day 24, then 28.
constexpr int kFirstStormDay = 21, kDaysBetweenStorms = 4;

// The open world is tested first, whatever the area. Otherwise area 99 takes the base's bearing,
// 100 to 199 a town's, and 200 upwards the sea's.
float SunYaw(const Ambient& amb) {
  if (Player::openWorld) return amb.sunAngleHOW;
  if (Player::area < kFirstTownArea) return amb.sunAngleHBase;
  return Player::area < kFirstSeaArea ? amb.sunAngleHTown : amb.sunAngleH;
}

/// Gives a numbered family of ship paints the colour that the water throws up on them.
void TintMaterials(std::string_view family, Color water) {
  // Stops at the first number that does not load, so a family must count up from 0 without gaps.
  for (int i = 0; const auto material = Material::Load(fmt::format("{}{}", family, i)); ++i)
    material->SetColor(WithAlpha(water, 1));
}

/// Whatever the sea spawns by name lies at the top of that folder. Read on first use, it would hold up a fight.
void ReadTemplates() {
  constexpr std::string_view kFolder = "templates/", kExtension = ".xml";
  for (const std::string& file : Content::List(kFolder, kExtension)) {
    // The path "templates/a.xml" becomes "a" and is loaded; "templates/b/a.xml" becomes "b/a" and
    // is passed over.
    const std::string path = file.substr(kFolder.size(), file.size() - kFolder.size() - kExtension.size());
    if (path.find('/') == path.npos) Templates::Load(path);
  }
}

void ReopenColourWindow() {
  if (!Mission_UI::inst || !Mission_UI::inst->windowSettingsCustomColorFX) return;
  MUI_Fade::In(kPreviewFadeSeconds);
  IngameUI::Hide();
  Mission_UI::inst->windowSettingsCustomColorFX->SetActive(true);
}

}  // namespace

void SceneBuilder::OnCreated() {
  ReadTemplates();
  if (Window_CustomColorFX::openOnLevelLoad) {
    MUI_Fade::In(kPreviewFadeSeconds);
    MUI_Fade::SetText("");
  } else {
    MUI_Fade::In(kFadeSeconds);
    MUI_Fade::SetText(ShowHint::GetHintText(MUI_Fade::hint));
    MUI_Fade::SetFont(loadingFont);
    // Set after this load's text has been fetched, so it picks the hint for the next one. Area 3,
    // day 20 and hour 14 add up to 37, which gives hint 2.
    MUI_Fade::hint = (Player::area + Player::day + Player::hour) % kHintCycle;
  }
  if (!ShipData::IsReady()) ShipData::Initiate();
  ambient = ReadTable<Ambient>("ambience");
}

Task SceneBuilder::StartYielded() {
  Player::Init();
  Party::ResetFriends();
  // Waking the map once fills the table of places, which starting the area reads.
  SetActive(Map_UI, true);
  SetActive(Map_UI, false);
  ambientType = ChooseAmbient();
  ApplyAmbient(ambient.at(ambientType));
  co_await Frames(2);

  sky->RemoveDome();
  MultiplayerGame::instance ? Player::StartMissionMulti1() : Player::StartMission1();
  // The area needs its colliders in place before it can find open water for the start markers.
  co_await PhysicsStep();
  co_await PhysicsStep();
  co_await Frames(2);

  MultiplayerGame::instance ? Player::StartMissionMulti2() : Player::StartMission2();
  if (Window_CustomColorFX::openOnLevelLoad) ReopenColourWindow();
}

int SceneBuilder::ChooseAmbient() const {
  // Taking the request also clears it, so it holds for one load, even when no row matches and the
  // clock decides instead.
  const eColorSetupMaterial forced = std::exchange(forceNextLoadColorSetup, eColorSetupMaterial::_none_);
  const auto found = std::ranges::find(ambient, forced, &Ambient::colorSetupMaterial);
  const bool isForced = forced != eColorSetupMaterial::_none_ && found != ambient.end();
  return isForced ? int(found - ambient.begin()) : AmbientOfTheHour();
}

int SceneBuilder::AmbientOfTheHour() {
  const MultiplayerGame* match = MultiplayerGame::instance;
  const bool rainWanted = MUI_data::Get(eCheck::rain);
  // A match's hour comes from another player, and may be anything.
  const int hour = Modulo(match ? match->gameConfig.hour : Player::hour, kHoursInDay);

  // A match goes by its own configuration; neither the day nor the player's rain setting counts
  // there.
  const bool stormyDay = match ? match->gameConfig.allowStorm
                               : rainWanted && Player::day >= kFirstStormDay && Player::day % kDaysBetweenStorms == 0;
  // A storm outranks both tables from 6 to 21, both hours included; at 22 the table decides again,
  // even on a stormy day.
  if (stormyDay && hour >= kFirstStormHour && hour <= kLastStormHour) return kStormAmbient;
  const bool dry = match ? IsBattleshipsMatch() : !rainWanted;
  return (dry ? ambientByHourC : ambientByHour)[hour];
}

void SceneBuilder::ApplyAmbient(const Ambient& amb) {
  Weather::SetStorm(amb.storm);
  Weather::rain = amb.rain;
  Weather::dark = Seagull::dark = amb.dark;
  Weather::colorSetupMaterial = amb.colorSetupMaterial;
  // These two are merely stored here; Quality::UpdateQuality hands them to the shaders.
  Quality::colorWater = amb.colorWater;
  Quality::colorWaterNoSurface = amb.colorWaterNoSurf;

  amb.LightScene(Player::openWorld ? kOpenWorldVisibility : 1);
  amb.SetGlitter(*specular);
  TintMaterials("Materials/Hull_", amb.colorWater);

  // The bearing depends on where the player is, so it is worked out before the sky is built with
  // it.
  sunAngle = SunYaw(amb);
  sky->Build(amb, sunAngle);
  Weather::sunDir = sky->sunLight->object->Forward();
  Weather::sunColor = amb.colorLight;
}
