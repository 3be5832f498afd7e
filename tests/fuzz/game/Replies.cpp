// What the web server answers, about accounts and about the community. One text is the reply to every request.
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/account/GrantedItems.h"
#include "cloud/requests/CloudSave_ServerCoroutine_Login.h"
#include "cloud/save/CloudSave_Controller.h"
#include "cloud/save/CloudSave_Game.h"
#include "cloud/screens/CloudSave_Screen_Login.h"
#include "cloud/screens/CloudSave_Screen_ResetPassword.h"
#include "cloud/screens/CloudSave_Screen_TermsOfUse.h"
#include "frame/server/CloudSave_Utils.h"
#include "fuzz/GameTarget.h"
#include "lobby/gifts/GiftsFromPlayer.h"
#include "net/session/MultiplayerSession.h"
#include "net/web/ReplyCache.h"
#include "net/web/WebReplies.h"
#include "sea/controller/MessageBoxView.h"
#include "state/Player.h"
#include "state/daily/ChallangeOfTheDay.h"
#include "ui/widgets/MUI_InputText.h"

namespace {

/// Where the player goes after his login.
enum class Tour { port, multiplayerMenu, account };
// The stage number is an index into this array: stage 1 is the multiplayer menu. StageCount
// follows its size, so a new entry becomes a stage by itself.
constexpr std::array kTours{Tour::port, Tour::multiplayerMenu, Tour::account};

/// It also does as a password and as a code.
constexpr const char* kAddress = "anne@example.org";

// Take gives the input straight to the parsers of account and community replies. Play serves it as
// the answer to the game's own requests: it logs in, then makes the tour that SetStage chose. Both
// SetStage and Play end in WaitInPort, so each input meets a logged-out player with a new career
// in port.
class RepliesTarget : public GameTarget {
public:
  RepliesTarget() : GameTarget(Author::stranger) { GoOnline(); }

  int StageCount() const override { return int(kTours.size()); }
  void SetStage(int stage) override {
    tour = kTours[stage];
    WaitInPort();
  }

  bool Take(std::string_view input) override {
    ReadAsAccount(input);
    ReadAsCommunity(input);
    // Every input is parsed, but only one that holds this tag is accepted for Play, which begins
    // with a login.
    return AccountReply(input).Has("<LOGIN_OK>");
  }

  void Play(std::string_view input) override {
    StartCareer();
    // Replies cached from the previous input would otherwise answer in place of this one, so the
    // cache is emptied before the new text is served and the login asks for it.
    ReplyCache::Clear();
    Serve(input);
    LogIn();
    switch (tour) {
      case Tour::port: EnterPort(); break;
      case Tour::multiplayerMenu: TourMenu(input); break;
      case Tour::account: TourAccount(); break;
    }
    WaitInPort();
  }

private:
  static void WaitInPort() {
    CloudSave_UserSession::clearUserAndSession();
    StartCareer();
    Arrive(kTown);
  }

  static void ReadAsAccount(std::string_view input) {
    const AccountReply reply(input);
    // A reply without a save is normal and skips the preview.
    if (const auto save = reply.ParseSaveFromServer()) CloudSave_Game::instance->GetSavePreview(*save);
    GrantItems(reply.Block("ADD_SKU_ITEMS").value_or(""));
    const std::vector<std::string> challenge = Str::Split(reply.Block("CHALLANGE").value_or(""), ';');
    // Parse takes three parts, so a block such as "a;b" is passed over.
    if (challenge.size() >= 3) ChallangeParams::Parse(challenge[0], challenge[1], challenge[2]);
    std::vector<GiftItem> gifts;
    for (const std::string& entry : CloudSave_Utils::GetValuesInsideTags(reply.Tags(), "ITEM")) {
      gifts.push_back(GiftItem::Parse(entry));
    }
    GiftsFromPlayer::Group(gifts);
  }

  static void ReadAsCommunity(std::string_view input) {
    WebReplies::ParseResult(input);
    WebReplies::ParseClanInfo(input);
    WebReplies::ParsePlayerScore(input);
    WebReplies::ParseTournamentInfo(input);
    WebReplies::ParsePlayerMessages(input);
    for (const bool clans : {false, true}) WebReplies::ParseLeaderboard(clans, input, true);
  }

  // Drives the login to its end: its fields are filled before the task starts, and replies are
  // then delivered until it stops running.
  static void LogIn() {
    auto* login = CloudSave_ServerCoroutine::Instantiate<CloudSave_ServerCoroutine_Login>(nullptr);
    login->email = CloudSave_UserSession::logged_email;
    login->password = CloudSave_UserSession::logged_password;
    login->localSaveToCompare = Player::LoadGameSave();
    login->StartTask(login->Run());
    while (login->IsRunning()) AwaitReplies();
  }

  /// Grants, gifts and the day's challenge are dealt with there.
  static void EnterPort() {
    Arrive(kTown);
    // Frames and replies come before the message boxes are answered, so that what the arrival sets
    // going has time to show.
    RunFrames(50);
    AwaitReplies();
    AnswerMessages();
    if (ChallangeOfTheDay::instance) ChallangeOfTheDay::instance->GetWindowChallangeInfo();
    RunFrames(2);
    // Whatever the reply granted, the state in memory must still write a save that can be read
    // back.
    Require(Player::LoadFromString(Player::GetSaveString()), "a reply has spoilt the save");
  }

  /// Yes and no in turn, so that gifts are both taken and sent back.
  static void AnswerMessages() {
    // An answer can bring up another box, so the loop is bounded. It stops earlier once no box is
    // left; boxes 0, 2, 4 and 6 get a yes, the others a no.
    constexpr int kMostMessages = 8;
    for (int count = 0; count < kMostMessages; ++count) {
      auto* box = Scene::FindComponent<MessageBoxView>();
      if (!box) return;
      box->Dismiss(count % 2 == 0 ? "OnClickMessageBoxYes" : "OnClickMessageBoxNo");
      RunFrames(12);
      AwaitReplies();
    }
  }

  // Goes through the account screens by their buttons, in an order that matters: deletion comes
  // after the screens for an existing account, and the login follows it.
  static void TourAccount() {
    // The very first time, the scene leads straight on to the main menu.
    do LoadScene("CloudSave");
    while (Scene::Name() != "CloudSave");
    AwaitReplies();
    // Taken from the controller only once the scene is up and its first replies are in.
    const AccountScreens& screens = *CloudSave_Controller::Instance();
    // A transfer that loses progress takes two presses.
    Submit(screens.menuScreen, {"OnClickImport", "OnClickImport"});
    Submit(screens.menuScreen, {"OnClickExport", "OnClickExport"});
    Submit(screens.redeemCodeScreen, {"OnClickRedeemCode"});
    Submit(screens.changePasswordScreen, {"OnClickChangePassword"});
    Submit(screens.resetPasswordScreen, {"OnClickResetPassword"});
    // No button here: Submit sends messages without a value, while the newsletter switch needs one
    // and is sent separately.
    Submit(screens.settingsScreen, {});
    screens.settingsScreen->object->Send("OnSwitchNewsletter", true);
    AwaitReplies();
    Submit(screens.deleteAccountScreen, {"OnClickDelete"});
    Submit(screens.loginScreen, {"OnClickSwitchLogin", "OnClickLogin"});
    // This checks the stored save, where EnterPort checks the state in memory.
    Require(Player::LoadFromString(Player::LoadGameSave()), "a reply has spoilt the save");
    // Last, because a new account costs the save of the old one.
    CloudSave_Controller::Instance()->ShowTermsOfUseScreen({kAddress, kAddress});
    screens.termsOfUseScreen->OnClickYes();
    AwaitReplies();
  }

  // Shows the screen, lets its replies arrive, and only then fills each input field below it with
  // the same address. The buttons are pressed in the order given with no wait between them, so a
  // second press comes before the replies to the first are awaited.
  static void Submit(CloudSave_Screen* screen, std::initializer_list<const char*> buttons) {
    CloudSave_Controller::Instance()->ShowScreen(screen);
    AwaitReplies();
    for (MUI_InputText* field : screen->object->GetAllInChildren<MUI_InputText>()) field->SetText(kAddress);
    for (const char* button : buttons) screen->object->Send(button);
    AwaitReplies();
  }

  static void TourMenu(std::string_view input) {
    using Menu = MultiplayerSession;
    LoadScene("MultiStart");
    AwaitReplies();
    for (const auto open : {&Menu::OnShowPlayerScoreScreen, &Menu::OnShowLeaderboardsScreen,
                            &Menu::OnShowTournamentsScreen, &Menu::OnShowClanScreen}) {
      // Replies may change what is on screen, so the instance is tested anew before each use
      // instead of being kept.
      if (Menu::instance) std::invoke(open, *Menu::instance);
      AwaitReplies();
    }
    // The member list needs a clan to show, so it is opened only if the input also parses as clan
    // information.
    const std::optional<ClanInfo> clan = WebReplies::ParseClanInfo(input);
    if (clan && Menu::instance) Menu::instance->ShowClanMembersListScreen(*clan, Menu::instance->currUIState);
    AwaitReplies();
  }

  Tour tour = Tour::port;
};

const bool kRegistered = FuzzTarget::Add<RepliesTarget>("replies");

}  // namespace
