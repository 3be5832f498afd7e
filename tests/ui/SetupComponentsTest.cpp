/*
 * Tries small components that are attached in markup and adjust their object: scale, colour,
 * rotation, button calls, language conditions and swapped pictures. A test builds the object, sets
 * the device or language, and checks what the component made of it. Some components decide when
 * their object opens and others follow changes while it is open, so several tests reopen or
 * rebuild the object on purpose.
 */
#include "UiTest.h"
#include "engine/render/Texture.h"
#include "engine/services/Orientation.h"
#include "engine/services/Prefs.h"
#include "frame/config/GameConfig.h"
#include "frame/platform/Platform.h"
#include "ui/text/Trl.h"

// Receives the button's call and keeps the vector, so that the test can see what arrived. Steer is
// listed in the COMPONENT line, which lets it be called by its name from markup.
class Helmsman : public Component {
public:
  Vec3 course{0};

  void Steer(Vec3 to) { course = to; }
};
COMPONENT(Helmsman, MESSAGES(Steer));

class SetupComponents : public UiTest {
protected:
  // Compares the texture in use with the one loaded under the given name, so it relies on loading
  // a name twice giving equal results.
  bool Pictures(std::string_view name, const std::string& texture) {
    return Named(name)->Require<Renderer>().SharedMaterial()->GetTexture() == Texture::Load(texture);
  }
};

TEST_F(SetupComponents, ATextStaysSquareAndColouredUnderAStretchedParent) {
  Show(R"(<Object scale="4 2 1">
            <Object name="A"><Text text="a" color="1 0 0"/><MUI_setup_TextScale/><MUI_setup_FontColor/></Object>
          </Object>)");
  // The parent stretches 4 to 2, so equal world scales mean that the text's own scale has made up
  // for it.
  EXPECT_FLOAT_EQ(Named("A")->WorldScale().x, Named("A")->WorldScale().y);
  EXPECT_EQ(Named("A")->Require<Text>().SharedMaterial()->GetColor(), Color(1, 0, 0, 1));
}

TEST_F(SetupComponents, TheScreenTurnsOnlyToAllowedOrientations) {
  Build("<Object><MUI_AutoRotation1/></Object>");
  // The allowed direction comes first; portrait and unknown must then leave the screen as it was.
  for (const Orientation held : {Orientation::landscapeRight, Orientation::portrait, Orientation::unknown}) {
    Orientations::device = held;
    RunFrames(2);
    EXPECT_EQ(Orientations::screen, Orientation::landscapeRight);
  }
}

TEST_F(SetupComponents, AButtonPassesAVector) {
  Show(R"(<Use template="ui/Button" name="A">
            <Helmsman/><MUI_click_CallFunction_V3 objectToCall="." functionToCall="Steer" param="1 2 3"/>
          </Use>)");
  Click("A");
  EXPECT_EQ(Named("A")->Require<Helmsman>().course, Vec3(1, 2, 3));
}

TEST_F(SetupComponents, TheLanguageDecidesWhatIsShownAtEachOpening) {
  Show(R"(<Use template="ui/Label" name="Spanish"><ShowLanguageCondition showForLanguage="es"/></Use>
          <Object name="Foreign"><ShowLanguageCondition showForLanguage="en" reverseShowCondition="true" destroyIfNotShow="true"/></Object>
          <Object name="Force"><ForceLanguage language="ES"/></Object>)");
  // The reversed condition hides Foreign in English and destroys it as asked, whereas Spanish
  // stays alive with its text switched off.
  EXPECT_FALSE(Named("Foreign"));
  EXPECT_FALSE(Named("Spanish")->Require<Text>().IsEnabled());

  Named("Force")->Send("Force");
  // Force stores the choice without applying it, so the test sets the stored language itself. The
  // label looks at the language again when it is reopened.
  EXPECT_EQ(Trl::GetLanguage(), "EN");
  Trl::SetLanguage(Prefs::GetString(GameConfig::languagePlayerProfileKey));
  Named("Spanish")->SetActive(false);
  Named("Spanish")->SetActive(true);
  EXPECT_TRUE(Named("Spanish")->Require<Text>().IsEnabled());
}

TEST_F(SetupComponents, PicturesFollowTheKeyboardThenTheLanguage) {
  AddContent("materials/signs.xml", R"(<Materials><Material name="sign_ES" base="ui" _MainTex="ui/minus"/>
                                       <Material name="sign_en" base="ui" _MainTex="ui/cross"/></Materials>)");
  const std::string sign = R"(<Use template="ui/Icon" name="Sign" texture="ui/arrow">
                                <ChangedTexture keyboardAvailableTexture="ui/plus" localizedMaterials="sign_ES, sign_en"/>
                              </Use>)";
  Show(sign);
  EXPECT_TRUE(Pictures("Sign", "ui/plus"));
  camera->Destroy();
  RunFrames();
  // Android has no keyboard picture to show, so the sign turns to the material whose ending
  // matches the language. The flavour must change before the sign is built again.
  Platform::SetFlavour("android");
  Show(sign);
  EXPECT_TRUE(Pictures("Sign", "ui/cross"));
}

TEST_F(SetupComponents, AShopPictureIsSwappedWhileTheGameSpeaksChinese) {
  AddContent("text/Localization/locCH.txt", "tOK = OK\n");
  Show(
      R"(<Use template="ui/Icon" name="Sign" texture="ui/arrow"><ReplaceTextureForInappsForGoldCH texCH="ui/plus"/></Use>)");
  // One frame is enough for the picture to follow the language both ways, without reopening the
  // sign.
  for (const auto& [language, texture] : {std::pair{"CH", "ui/plus"}, {"EN", "ui/arrow"}}) {
    Trl::SetLanguage(language);
    RunFrames();
    EXPECT_TRUE(Pictures("Sign", texture)) << language;
  }
}

using Retranslation = UiTest;

TEST_F(Retranslation, ALabelTakesItsNewTextForTheKey) {
  Show(R"(<Use template="ui/Label" name="Label" text="tDialogYes"/>)");
  // The field now holds a key in place of a translation, and the message must translate this one,
  // not the key the label was built with.
  Named("Label")->Require<Text>().text = "tRenameShip";
  Named("Label")->Send("TranslateFromStart");
  EXPECT_EQ(TextOf("Label"), "Rename ship");
}
