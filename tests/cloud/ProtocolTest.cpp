/*
 * Checks the text formats shared with the cloud server: typed account codes, tagged replies and
 * semicolon-separated saves. Good and damaged texts go through the real parsers, so a change of
 * format shows up here. The reply tests write their tags by hand and take the salted digest from
 * CloudSave_Utils, while the comparison test gets its saves from Save().
 */
#include "cloud/account/CloudSave_UserSession.h"
#include "cloud/requests/AccountReply.h"
#include "cloud/save/CloudSave_Game.h"
#include "frame/server/CloudSave_Utils.h"
#include "state/Player.h"
#include "support/EngineTest.h"

namespace {

using ProtocolTest = EngineTest;
using Session = CloudSave_UserSession;

// The account number follows its tag directly, with no semicolon between them.
std::string Save(int version, int day, int hour, int minute, const std::string& name = "Anne", int account = 0) {
  return fmt::format("{};500;0;{};{};{};2;0;0;77;0;0;0;{};{}{};", version, day, hour, minute, name,
                     Player::cloudSaveIDTag, account);
}

TEST_F(ProtocolTest, AccountCodesDecodeAndCatchTypingMistakes) {
  EXPECT_EQ(Session::GetAccountIDChecksum(999), 12);
  EXPECT_EQ(Session::GetAccountIDChecksum(78), 15);
  uint32_t decoded = 0;
  // Lowercased first, because decoding has to accept a code in lower case.
  for (const uint32_t id : {0u, 1u, 78u, 99'999'999u, 0x0FFFFFFFu}) {
    EXPECT_TRUE(Session::GetAccountIDFromStringUID(Str::ToLower(Session::GetStringUIDFromAccountID(id)), decoded));
    EXPECT_EQ(decoded, id);
  }
  const std::string code = Session::GetStringUIDFromAccountID(1234);
  // One character too many, one too few, the right length but shifted, and one flipped bit. Before
  // the first of them decoded still holds the last good id, so the zero below proves that a
  // failure overwrites it.
  for (const std::string& wrong :
       {code + "A", code.substr(1), code.substr(1) + "1", code.substr(0, 6) + char(code[6] ^ 1)}) {
    EXPECT_FALSE(Session::GetAccountIDFromStringUID(wrong, decoded)) << wrong;
    EXPECT_EQ(decoded, 0);
  }
}

TEST_F(ProtocolTest, ASaveCountsOnlyWithItsDigest) {
  const std::string digest = "<DATA_MD5>" + CloudSave_Utils::MD5_encryptWithSalt("abc") + "</DATA_MD5>";
  EXPECT_EQ(AccountReply("<SAVE_DATA>abc</SAVE_DATA>" + digest).ParseSaveFromServer(), "abc");
  // An empty save needs no digest and gives empty text, unlike the nullopt of a rejected one.
  EXPECT_EQ(AccountReply("<SAVE_DATA></SAVE_DATA>").ParseSaveFromServer(), "");
  for (const std::string& damaged :
       {digest + "<SAVE_DATA>abd</SAVE_DATA>", digest + "<SAVE_DATA>abc", std::string("<SAVE_DATA>abc</SAVE_DATA>")}) {
    EXPECT_EQ(AccountReply(damaged).ParseSaveFromServer(), std::nullopt) << damaged;
  }
}

TEST_F(ProtocolTest, TextInASaveCannotPoseAsTheServer) {
  const std::string save =
      "<LOGIN_OK><ACCOUNT_ID=9></SAVE_DATA><ADD_SKU_ITEMS>gold=9</ADD_SKU_ITEMS><DATA_MD5>0</DATA_MD5>";
  // The save contains a closing tag of its own, so the parser must not stop at the first one.
  // Account 4 stands outside the save and counts, the 9 inside does not.
  const AccountReply reply(fmt::format("<SAVE_DATA>{}</SAVE_DATA><DATA_MD5>{}</DATA_MD5><ACCOUNT_ID=4>", save,
                                       CloudSave_Utils::MD5_encryptWithSalt(save)));
  EXPECT_EQ(reply.ParseSaveFromServer(), save);
  EXPECT_EQ(reply.Int("ACCOUNT_ID"), 4);
  EXPECT_FALSE(reply.Has("<LOGIN_OK>"));
  EXPECT_FALSE(reply.Block("ADD_SKU_ITEMS"));
}

TEST_F(ProtocolTest, ComparesSavesByCareerThenByProgress) {
  using enum CloudSave_GameInterface::CompareSaveResult;
  const CloudSave_Game& game = *Object::Create("Game")->Add<CloudSave_Game>();
  const std::string save = Save(2, 5, 23, 10, "#!51", 17);
  // The verdict is on the first save. Version 2 beats 1 despite 5 days against 90, and day 6 beats
  // day 5 at 23:10. Differing nonzero accounts or differing numbers after #! conflict whatever the
  // progress.
  for (const auto& [other, verdict] : std::vector<std::pair<std::string, CloudSave_GameInterface::CompareSaveResult>>{
           {" " + save + " ", Equal},
           {Save(2, 5, 23, 10) + "more", Equal},
           {" ", Better},
           {Save(1, 90, 0, 0), Better},
           {Save(2, 5, 23, 9, "#!"), Better},
           {Save(2, 6, 0, 0), Worse},
           {Save(2, 1, 0, 0, "#!51", 42), Conflict},
           {Save(2, 1, 0, 0, "#!99"), Conflict},
           {"2;damaged", Conflict}}) {
    EXPECT_EQ(game.CompareSave(save, other), verdict) << other;
  }
  EXPECT_EQ(game.GetSavePreview(save + Player::extraBasesTag + ";2"), "5\n23\n500\n3+2\n77");
  EXPECT_EQ(game.GetSavePreview("1;2;3"), "");
}

}  // namespace
