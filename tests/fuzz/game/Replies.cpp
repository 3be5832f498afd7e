// What the web server answers, about accounts and about the community. One text is the reply to every request.
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/account/GrantedItems.h"
#include "cloud/requests/CloudSave_ServerCoroutine_Login.h"
#include "cloud/save/CloudSave_Game.h"
#include "frame/server/CloudSave_Utils.h"
#include "fuzz/GameTarget.h"
#include "lobby/gifts/GiftsFromPlayer.h"
#include "net/session/MultiplayerSession.h"
#include "net/web/ReplyCache.h"
#include "net/web/WebReplies.h"
#include "state/Player.h"
#include "state/daily/ChallangeOfTheDay.h"

namespace {

class RepliesTarget : public GameTarget {
public:
  RepliesTarget() : GameTarget(Author::stranger) { GoOnline(); }

  /// The port after a login, and the multiplayer menu.
  int StageCount() const override { return 2; }
  void SetStage(int stage) override {
    inMenu = stage == 1;
    WaitInPort();
  }

  bool Take(std::string_view input) override {
    ReadAsAccount(input);
    ReadAsCommunity(input);
    return AccountReply(input).Has("<LOGIN_OK>");
  }

  void Play(std::string_view input) override {
    StartCareer();
    ReplyCache::Clear();
    Serve(input);
    LogIn();
    inMenu ? TourMenu(input) : EnterPort();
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
    if (const auto save = reply.ParseSaveFromServer()) CloudSave_Game::instance->GetSavePreview(*save);
    GrantItems(reply.Block("ADD_SKU_ITEMS").value_or(""));
    const std::vector<std::string> challenge = Str::Split(reply.Block("CHALLANGE").value_or(""), ';');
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
    RunFrames(50);
    AwaitReplies();
    if (ChallangeOfTheDay::instance) ChallangeOfTheDay::instance->GetWindowChallangeInfo();
    RunFrames(2);
    Require(Player::LoadFromString(Player::GetSaveString()), "a reply has spoilt the save");
  }

  static void TourMenu(std::string_view input) {
    using Menu = MultiplayerSession;
    LoadScene("MultiStart");
    AwaitReplies();
    for (const auto open : {&Menu::OnShowPlayerScoreScreen, &Menu::OnShowLeaderboardsScreen,
                            &Menu::OnShowTournamentsScreen, &Menu::OnShowClanScreen}) {
      if (Menu::instance) std::invoke(open, *Menu::instance);
      AwaitReplies();
    }
    const std::optional<ClanInfo> clan = WebReplies::ParseClanInfo(input);
    if (clan && Menu::instance) Menu::instance->ShowClanMembersListScreen(*clan, Menu::instance->currUIState);
    AwaitReplies();
  }

  bool inMenu = false;
};

const bool kRegistered = FuzzTarget::Add<RepliesTarget>("replies");

}  // namespace
