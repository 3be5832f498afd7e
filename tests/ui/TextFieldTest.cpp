/*
 * Types, clicks and pastes into text fields and reads back both the stored text and what is drawn.
 * A field takes input once it has been clicked, reached by Tab or activated by call, and
 * MUI_InputText::currentInputOwner tells whether some field has it. Further tests cover the keys
 * shared with game shortcuts, the keyboard on the screen, the touch keyboard and the button
 * pressed by Enter.
 */
#include "UiTest.h"
#include "engine/input/TouchKeyboard.h"
#include "ui/keyboard/KeyboardShortcuts.h"
#include "ui/widgets/MUI_InputText.h"

class TextFields : public UiTest {
protected:
  // Both fields are rebuilt for each test. Mail is four units wide, so a long text has to scroll,
  // and it is the one tied to the screen keyboard.
  void SetUp() override {
    Show(R"(<Column gap="1"><Use template="ui/TextField" name="Mail" width="4" keyboard="~ScreenKeyboard"/>
            <Use template="ui/TextField" name="Password" password="true"/></Column><Use template="ui/ScreenKeyboard"/>)");
  }
  MUI_InputText& Field(std::string_view name) { return Named(name)->Require<MUI_InputText>(); }
};

TEST_F(TextFields, KeysEditAtTheCursorAndTabLeadsToAMaskedField) {
  Click("Mail");
  // The backspace takes the x, leaving "año" with the cursor at its end. Two steps left put it
  // after the a, Delete takes the ñ, and the r makes "aro".
  Type("añx\bo");
  Tap(Key::LeftArrow);
  Tap(Key::LeftArrow);
  Tap(Key::Delete);
  Type("r");
  EXPECT_EQ(Field("Mail").GetText(), "aro");
  Field("Mail").maxLength = 4;
  // The cursor stands after the r, so ñ goes in there and the limit of 4 refuses the rest. The
  // limit counts characters, as "arño" is five bytes long in UTF-8.
  Type("ñxo");
  EXPECT_EQ(Field("Mail").GetText(), "arño");

  Tap(Key::Tab);
  RunSeconds(0.2f);
  // The line break ends the input, so what follows it is dropped. The mask shows one dot for a
  // character, not for a byte.
  Type("sól\nignored");
  EXPECT_EQ(Field("Password").GetText(), "sól");
  EXPECT_EQ(TextOf("Password/Text"), "•••");
  EXPECT_FALSE(MUI_InputText::currentInputOwner);
}

TEST_F(TextFields, ControlASelectsAllForTheNextKeyAndControlVPastes) {
  const auto command = [this](Key letter) {
    // Control goes down a frame before the letter and up after it, so the field sees the letter
    // with Control held.
    Input::PostKey(Key::LeftControl, true);
    RunFrames();
    Tap(letter);
    Input::PostKey(Key::LeftControl, false);
    RunFrames();
  };
  Click("Mail");
  Type("old");
  command(Key::A);
  EXPECT_TRUE(Named("Mail/Selection")->IsActive());
  // Line breaks are dropped from pasted text. The first paste replaces the selection, the second
  // goes in at the cursor.
  Input::PostClipboard("ne\nw\n");
  command(Key::V);
  EXPECT_EQ(Field("Mail").GetText(), "new");
  command(Key::V);
  EXPECT_EQ(Field("Mail").GetText(), "newnew");
  command(Key::A);
  Type("\b");
  EXPECT_EQ(Field("Mail").GetText(), "");
}

TEST_F(TextFields, AKeyThatWritesDoesNothingElse) {
  const auto reachesTheGame = [this](Key key) {
    Input::PostKey(key, true);
    RunFrames();
    // Has to be read in the frame after the key goes down and before it is released.
    const bool pressed = KeyboardShortcuts::WasPressed(key);
    Input::PostKey(key, false);
    RunFrames();
    return pressed;
  };
  Click("Mail");
  for (const Key key : {Key::A, Key::Backspace, Key::LeftArrow}) EXPECT_FALSE(reachesTheGame(key)) << EnumName(key);
  EXPECT_TRUE(reachesTheGame(Key::F2));
  Field("Mail").CloseKeyboard();
  EXPECT_TRUE(reachesTheGame(Key::A));
}

TEST_F(TextFields, TheKeyThatOpensTheChatIsNotTypedIntoItWhicheverItIs) {
  const auto typedOnOpening = [this](Key key, const std::string& text) {
    Named("Mail")->SetActive(false);
    Named("Mail")->SetActive(true);
    Field("Mail").SetText("");
    RunFrames();
    Field("Mail").SetKeyboardInputActive(true);
    Input::PostKey(key, true);
    // No frame runs between posting the key and its text, so both reach the field together, as
    // from a real key press. The "a" typed later shows that the field still takes input.
    Type(text);
    Input::PostKey(key, false);
    Type("a");
    return Field("Mail").GetText();
  };
  EXPECT_EQ(typedOnOpening(Key::T, "t"), "ta");
  KeyboardShortcuts::SetCustomShortcutKey(KbdShortcut::ShowMultiplayerChat, Key::T);
  // T now opens the chat, so its letter is swallowed even as a capital, while the first case above
  // keeps it.
  EXPECT_EQ(typedOnOpening(Key::T, "T"), "a");
  KeyboardShortcuts::ResetCustomShortcuts();
}

TEST_F(TextFields, ALongTextScrollsWithTheCursorWhichAClickPlaces) {
  Click("Mail");
  Type("the quick brown fox jumps over");
  EXPECT_TRUE(TextOf("Mail/Text").ends_with("over"));
  EXPECT_FALSE(TextOf("Mail/Text").starts_with("the"));
  Tap(Key::Home);
  EXPECT_TRUE(TextOf("Mail/Text").starts_with("the"));

  // The offset is the drawn width of "the", so the click lands just behind that word and the next
  // character goes in there.
  Click("Mail/Text", {Named("Mail/Text")->Require<Text>().Measure("the"), 0});
  Type("!");
  EXPECT_TRUE(Field("Mail").GetText().starts_with("the! quick"));
  RunFrames(5);
  PressAt({5, 5});
  EXPECT_FALSE(MUI_InputText::currentInputOwner);
}

TEST_F(TextFields, TheCursorShowsLongerThanItHides) {
  Click("Mail");
  const Text& cursor = Named("Mail/Cursor")->Require<Text>();
  // Runs frames until the cursor changes, but for no more than two seconds, so a cursor that
  // stopped blinking fails the test and does not hang it.
  const auto secondsWhile = [&](bool shown) {
    const double start = Time::Real();
    while (cursor.IsEnabled() == shown && Time::Real() < start + 2) RunFrames();
    return Time::Real() - start;
  };
  // Uses up the rest of the phase already running, so the two measured ones are whole.
  secondsWhile(true);
  EXPECT_NEAR(secondsWhile(false), 0.6f, 0.05f);
  EXPECT_NEAR(secondsWhile(true), 0.8f, 0.05f);
}

TEST_F(TextFields, TheScreenKeyboardHandsOverItsTextOnEnterOnly) {
  Click("Mail/ShowKeyboard");
  // Keys are clicked by their object names, which do not follow SHIFT or SYMBOLS: the first q
  // writes a capital Q.
  for (const char* key : {"SHIFT", "q", "SYMBOLS", "w", "SHIFT", "m", "q", "e", "BACKSPACE", "ENTER"}) Click(key);
  EXPECT_EQ(Field("Mail").GetText(), "Q2#");

  Click("Mail/ShowKeyboard");
  Click("a");
  // Escape closes the keyboard and drops the "a", so the field keeps what Enter handed over
  // before.
  Tap(Key::Escape);
  EXPECT_FALSE(Named("ScreenKeyboard")->IsActive());
  EXPECT_EQ(Field("Mail").GetText(), "Q2#");
}

TEST_F(TextFields, ATouchKeyboardLosesItsEmojiAndCanBeCancelled) {
  TouchKeyboard::supported = true;
  Field("Mail").hideTouchScreenKbdInput = true;
  Field("Mail").SetText("old");
  Click("Mail");
  RunSeconds(0.4f);
  TouchKeyboard::text = "new\U0001F600";
  RunFrames();
  EXPECT_EQ(Field("Mail").GetText(), "new");
  // Cancelling brings back the text from before the keyboard opened, though "new" had already
  // reached the field.
  TouchKeyboard::status = TouchKeyboard::Status::cancelled;
  RunFrames();
  EXPECT_EQ(Field("Mail").GetText(), "old");
}

using FormTest = UiTest;

TEST_F(FormTest, EnterPressesOnlyTheButtonThatTheFieldNames) {
  Show(R"(<Use template="ui/Window" name="Form"><Use template="ui/TextField" name="Remark" pos="0 1"/>
            <Use template="ui/TextField" name="Answer" pos="0 2" submit="~Send"/>
            <Use template="ui/Button" name="Send" pos="3 -2" style="primary" show="../Sent"/>
            <Object name="Sent" active="false"/></Use>)");
  Click("Remark");
  // Remark names no button, so Enter ends the input and nothing more. Sent must still be hidden
  // here for the second half to prove anything.
  Type("no\n");
  EXPECT_FALSE(MUI_InputText::currentInputOwner);
  EXPECT_FALSE(Named("Sent")->IsActive());
  Click("Answer");
  Type("aye\n");
  EXPECT_TRUE(Named("Sent")->IsActive());
  EXPECT_FALSE(MUI_InputText::currentInputOwner);
}
