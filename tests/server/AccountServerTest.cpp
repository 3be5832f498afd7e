/*
 * Runs an account server and talks to it over HTTPS as the game does, to check saves, logins,
 * locks, gifts, codes, backups and served files. Each test begins with anne registered as account
 * 1; TestAccount posts named actions, and the tagged replies are compared whole or cut apart with
 * Block. Operator commands go through server.Run, which throws when one is refused. Kill and Start
 * bring the server back on the same data folder, which shows what had really been written, and a
 * changed clock is followed by Start so that the server takes it up.
 */
#include <httplib.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "engine/core/Encoding.h"
#include "engine/services/Settings.h"
#include "engine/services/TcpSocket.h"
#include "support/ServerTest.h"

namespace {

class AccountServerTest : public ServerTest {
protected:
  // Register returns the account's number, or 0 when refused. Getting 1 shows that the data folder
  // was empty, and several tests count on the next account being number 2.
  AccountServerTest() { EXPECT_EQ(anne.Register(), 1); }

  std::string StoredSave() const { return Block(anne.Post("LoadGameSave", {{"SaveName", "gameplay"}}), "SAVE_DATA"); }
  HttpRequest Get(const std::string& path) const { return Finished(HttpRequest::Get(server.Url() + path)); }
  static bool CanLogIn(const TestAccount& account) { return account.Post("Login").starts_with("<LOGIN_OK>"); }

  // Takes the text between the first opening tag and the last closing tag, so a closing tag inside
  // the content does not cut it short. The 2 counts the angle brackets: "<SAVE_DATA>" is 9 + 2
  // characters long. Both tags must be in the reply.
  static std::string Block(const std::string& reply, const std::string& name) {
    const size_t start = reply.find("<" + name + ">") + name.size() + 2;
    return reply.substr(start, reply.rfind("</" + name + ">") - start);
  }

  TestAccount anne{"anne@example.org"};
};

TEST_F(AccountServerTest, KeepsSavesByteForByteThroughAKill) {
  // Runs through the byte values 0 to 250 over and over, zero bytes and angle brackets included.
  // As 251 does not divide a power of two, blocks of such a size differ from their neighbours and
  // a swapped one would show.
  std::string large;
  while (large.size() < 200'000) large += char(large.size() % 251);
  EXPECT_EQ(StoredSave(), "");
  // "007" would come back as 7 if it were stored as a number, and the single space would vanish if
  // it were trimmed.
  for (const std::string& save : {large, std::string("007"), std::string(" ")}) {
    ASSERT_EQ(anne.StoreSave(save), "<SAVE_OK>");
    // Killed straight after the answer, so the save must be on disk before <SAVE_OK> is sent.
    server.Kill();
    server.Start();
    EXPECT_TRUE(StoredSave() == save);
  }
}

TEST_F(AccountServerTest, LoginSendsTheSaveOnlyWhenItDiffers) {
  anne.StoreSave("cloud");
  // Sends the hash of the salted local save. If the stored save has another hash, the reply ends
  // with that save; if it has the same one, the reply ends with the hash alone.
  const auto logIn = [&](const std::string& local) {
    return anne.Post("Login",
                     {{"SaveName", "gameplay"}, {"DataMD5", Encoding::Md5(local + Settings::Get("save_salt"))}});
  };
  EXPECT_TRUE(logIn("local").ends_with("<SAVE_DATA>cloud</SAVE_DATA>"));
  EXPECT_TRUE(logIn("cloud").ends_with("</DATA_MD5>"));
  EXPECT_FALSE(Str::Contains(anne.Post("Login"), "DATA"));
}

TEST_F(AccountServerTest, RefusesBadRequestsAndChangesNothing) {
  anne.StoreSave("kept");
  const std::string bad = "<ERROR=tCloudErrorBadRequest>";
  EXPECT_EQ(anne.Post("<OK>"), bad);
  EXPECT_EQ(anne.Post("StoreGameSave"), bad);
  EXPECT_EQ(anne.Post("SetNewsletter", {{"Newsletter", "<OK>"}}), bad);
  EXPECT_EQ(anne.StoreSave(std::string(2 << 20, 'x')), bad);
  // 2 MiB must get the proper refusal; for 5 MiB it is enough that the save is not accepted,
  // whatever comes back.
  EXPECT_NE(anne.StoreSave(std::string(5 << 20, 'x')), "<SAVE_OK>");
  // The hash fits the data but lacks the salt, so the save counts as damaged.
  EXPECT_EQ(
      anne.Post("StoreGameSave", {{"SaveName", "gameplay"}, {"SaveData", "lost"}, {"DataMD5", Encoding::Md5("lost")}}),
      "<ERROR=tCloudErrorSaveDamaged>");
  // The password is judged before the fields: StoreGameSave without fields was a bad request
  // above, and here it is a wrong login. Repeating one wrong password does not lock the account,
  // so anne can still be used below.
  for (const char* action :
       {"Login", "LoadGameSave", "StoreGameSave", "ChangePassword", "DeleteAccount", "RedeemCode"}) {
    EXPECT_EQ((TestAccount{anne.email, "guess"}.Post(action)), "<ERROR=tCloudErrorWrongLogin>") << action;
  }
  // The first address differs from anne's only in case and counts as taken; the others are
  // malformed.
  for (const char* email : {"ANNE@example.org", "@example.org", "a@b.c\r\nBcc: x", "<OK>@b.c"}) {
    EXPECT_EQ(TestAccount{email}.Register(), 0) << email;
  }
  EXPECT_EQ(StoredSave(), "kept");
  // Comes last, because each later request would be refused as one from another game.
  Settings::Set("game_token", "another game");
  EXPECT_EQ(anne.Post("Login"), "<ERROR=tCloudErrorWrongGame>");
}

TEST_F(AccountServerTest, AFloodOfHeadersIsCutOff) {
  constexpr time_t kPatientSeconds = 60;
  // The server may close the connection while the client is still writing. Without this, that
  // write would end the whole test process.
  std::signal(SIGPIPE, SIG_IGN);
  httplib::SSLClient client("127.0.0.1", server.Port());
  client.set_ca_cert_path(server.CertificateFile().c_str());
  client.set_read_timeout(kPatientSeconds);
  client.set_write_timeout(kPatientSeconds);
  httplib::Headers headers;
  // Succeeds without extra headers, so the failure that follows is due to them and not to the
  // client's setup.
  ASSERT_TRUE(client.Get("/", headers));
  // 2000 headers of 8000 bytes make 16 MB. Headers is a multimap, so entries of the same name add
  // up instead of replacing each other.
  for (int i = 0; i < 2000; ++i) headers.emplace("Ballast", std::string(8000, 'x'));
  EXPECT_FALSE(client.Get("/", headers));
  EXPECT_TRUE(CanLogIn(anne));
}

TEST_F(AccountServerTest, NobodyIsShutOutByThoseWhoOnlyConnect) {
  // These connect but send nothing, and they stay open until the test ends. The login has to get
  // through beside them without waiting for them to time out.
  std::vector<TcpSocket> idlers(150);
  for (TcpSocket& idler : idlers) ASSERT_TRUE(idler.Connect("127.0.0.1", server.Port()));
  const auto start = std::chrono::steady_clock::now();
  EXPECT_TRUE(CanLogIn(anne));
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
}

TEST_F(AccountServerTest, ManyFriendsMayRegisterAtOnceFromOneAddress) {
  std::vector<HttpRequest> requests;
  for (int i = 0; i < 60; ++i) {
    const TestAccount friendly{fmt::format("friend{}@example.org", i)};
    requests.push_back(
        HttpRequest::Post(server.Url() + "/Game/Server.php", friendly.Form("Register", {{"Newsletter", "0"}})));
  }
  // Waiting starts only after all the requests have been made, so that they can overlap.
  for (HttpRequest& each : requests) EXPECT_EQ(Finished(std::move(each)).Error(), "");
}

TEST_F(AccountServerTest, ARenewedCertificateIsReadWithoutARestart) {
  // Used in both directions: an existing folder is left as it is, and existing files are
  // overwritten.
  const auto copyPair = [](const std::filesystem::path& from, const std::filesystem::path& to) {
    std::filesystem::create_directory(to);
    for (const char* name : {"certificate.pem", "key.pem"})
      std::filesystem::copy_file(from / name, to / name, std::filesystem::copy_options::overwrite_existing);
  };
  const auto hangUp = [&] {
    server.Hangup();
    std::this_thread::sleep_for(std::chrono::milliseconds(1500));  // The connection in use has been closed by then.
  };
  const std::string renewed = DataFolder() + "/renewed";
  copyPair(server.DataFolder(), renewed);
  // The pair set aside plays the renewed one. With its certificate gone, the restarted server no
  // longer presents it, and as the client trusts only that one, the login fails until the pair is
  // copied back and the server is told to read it.
  std::filesystem::remove(server.CertificateFile());
  server.Kill();
  server.Start();
  Settings::Set("trusted_certificate", renewed + "/certificate.pem");
  EXPECT_FALSE(CanLogIn(anne));
  copyPair(renewed, server.DataFolder());
  hangUp();
  EXPECT_TRUE(CanLogIn(anne));

  std::ofstream(server.CertificateFile()) << "half";
  hangUp();
  EXPECT_TRUE(CanLogIn(anne)) << "the last good one stays in use";
  std::filesystem::remove(server.CertificateFile());
  hangUp();
  EXPECT_TRUE(CanLogIn(anne)) << "and no other is made";
}

TEST_F(AccountServerTest, ARequestSurvivesTheClosingOfAnIdleConnection) {
  // The connection used for registering has been closed by the server after this pause, so the
  // save must go out over a new one.
  std::this_thread::sleep_for(std::chrono::milliseconds(1500));
  EXPECT_EQ(anne.StoreSave("later"), "<SAVE_OK>");
}

TEST_F(AccountServerTest, GuessingLocksOnlyThatAccount) {
  const TestAccount mary{"mary@example.org"};
  mary.Register();
  ASSERT_TRUE(CanLogIn(anne));
  // Ten different passwords, "0" to "9", lock the account, after which even the right one is
  // refused.
  for (int i = 0; i < 10; ++i) TestAccount{anne.email, std::to_string(i)}.Post("Login");
  EXPECT_EQ(anne.Post("Login"), "<ERROR=tCloudErrorTooManyAttempts>");
  EXPECT_TRUE(CanLogIn(mary));
}

TEST_F(AccountServerTest, ADeviceWithAnOldPasswordLocksNobodyOut) {
  const TestAccount old{anne.email, "old"};
  // Sixty tries with the same wrong password do not count as sixty guesses; ten different ones
  // would have locked the account.
  for (int i = 0; i < 60; ++i) ASSERT_EQ(old.Post("Login"), "<ERROR=tCloudErrorWrongLogin>");
  EXPECT_TRUE(CanLogIn(anne));
  // The server takes the new password as its MD5. The device's earlier failures must not count
  // against it once its password is the right one.
  anne.Post("ChangePassword", {{"NewPassword", Encoding::Md5("old")}});
  EXPECT_TRUE(CanLogIn(old));
}

TEST_F(AccountServerTest, ARepeatGetsTheAnswerThatWasLost) {
  // Sends the same request twice with a restart between, as a client does that never got its
  // answer. The RequestId is made from the action's name, so it is the same both times; the server
  // must have stored the answer with it and must not carry out the action again.
  const auto repeated = [&](const TestAccount& account, const std::string& action, HttpFields fields) {
    fields.emplace_back("RequestId", Encoding::Md5(action));
    const std::string answer = account.Post(action, fields);
    server.Kill();
    server.Start();
    EXPECT_EQ(account.Post(action, fields), answer) << action;
    return answer;
  };
  const TestAccount mary{"mary@example.org"};
  EXPECT_TRUE(repeated(mary, "Register", {{"Newsletter", "0"}}).starts_with("<LOGIN_OK>"));
  // The code is good for one use, so carrying out the repeat would give an error instead of the
  // SKU.
  server.Run({"code", "sku_brivane_gold_500", "1", "AHOY"});
  EXPECT_EQ(repeated(anne, "RedeemCode", {{"Code", "AHOY"}}), "<OK><SKU=sku_brivane_gold_500>");
  EXPECT_EQ(repeated(anne, "AddPlayerGift", {{"ReceiverAccount", "2"}, {"Item", "gold=5"}, {"Message", ""}}), "<OK>");
  // A gift with the number 2 would mean that the repeat had sent a second one.
  EXPECT_EQ(Block(mary.Post("Login"), "ADD_PLAYER_GIFTS").find("ID=2"), std::string::npos);
  // The repeat still carries the old password, which is no longer valid, and gets its answer all
  // the same. The deletion below goes further: its account is gone by the time of the repeat.
  EXPECT_EQ(repeated(mary, "ChangePassword", {{"NewPassword", Encoding::Md5("efgh")}}), "<CHANGE_OK>");
  const TestAccount renewed{mary.email, "efgh"};
  EXPECT_EQ(repeated(renewed, "DeleteAccount", {}), "<OK>");
  // The number alone opens nothing else.
  EXPECT_EQ(mary.Post("RedeemCode", {{"RequestId", Encoding::Md5("RedeemCode")}, {"Code", "AHOY"}}),
            "<ERROR=tCloudErrorWrongLogin>");
}

TEST_F(AccountServerTest, AnswersToQuestionsAreNotKept) {
  anne.StoreSave(std::string(1'000'000, 'x'));
  // Keeping the answers would add 20 times 1,000,000 bytes; the limit of 5,000,000 leaves room for
  // the save itself but not for those.
  for (int i = 0; i < 20; ++i) {
    const std::string number = Encoding::Md5(std::to_string(i));
    ASSERT_GT(anne.Post("LoadGameSave", {{"SaveName", "gameplay"}, {"RequestId", number}}).size(), 1'000'000u);
  }
  EXPECT_LT(std::filesystem::file_size(server.DataFolder() / "galleonix.db"), 5'000'000u);
}

TEST_F(AccountServerTest, ASaveReplacesOnlyTheOneThatItsSenderKnows) {
  // ReplacesMD5 names the save that the sender believes to be stored, and is empty if he knows of
  // none.
  const auto store = [&](const std::string& save, const std::string& known) {
    const std::string salt = Settings::Get("save_salt");
    return anne.Post("StoreGameSave", {{"SaveName", "gameplay"},
                                       {"SaveData", save},
                                       {"DataMD5", Encoding::Md5(save + salt)},
                                       {"ReplacesMD5", known.empty() ? "" : Encoding::Md5(known + salt)}});
  };
  EXPECT_EQ(store("first", ""), "<SAVE_OK>");
  EXPECT_EQ(store("second", "first"), "<SAVE_OK>");
  // The sender still believes in "first" while "second" is stored, so he is refused. The next call
  // is just as outdated, but it passes because its content is what is stored already.
  EXPECT_EQ(store("late", "first"), "<ERROR=tCloudErrorSaveChanged>");
  EXPECT_EQ(store("second", "first"), "<SAVE_OK>") << "a repeat";
  EXPECT_EQ(StoredSave(), "second");
}

TEST_F(AccountServerTest, TheLastFewSavesCanBeBroughtBack) {
  for (int day = 0; day < 4; ++day) {
    DateTime::SetClock(DateTime(2026, 6, 15 + day));
    server.Start();
    for (int i = 0; i < 7; ++i) anne.StoreSave(fmt::format("day {} save {}", day, i));
  }
  // Of 28 saves sent, 8 lines remain: five, and one for each of the three earlier days. The oldest
  // comes first, and each line begins with the number that restore-save takes.
  const std::vector<std::string> kept = Str::Words(server.Run({"saves", anne.email}), "\n");
  EXPECT_EQ(kept.size(), 8) << "the last five, and the last of each day before";
  server.Run({"restore-save", anne.email, Str::Words(kept.front()).front()});
  EXPECT_EQ(StoredSave(), "day 0 save 5");
  EXPECT_THROW(server.Run({"restore-save", anne.email, "1000"}), std::runtime_error);
}

TEST_F(AccountServerTest, ACareerIsFreeWhereItsOwnerIsUnknown) {
  const auto isFree = [&](const char* account, const std::string& home) {
    return anne.Post("GetCareerOwner", {{"CareerAccount", account}, {"CareerServer", home}}) ==
           "<OK><CAREER_IS_FREE=1>";
  };
  const std::string reply = anne.Post("Login");
  // 11 is the length of "<SERVER_ID=", so the id runs from there to the next bracket.
  const size_t tag = reply.find("<SERVER_ID=") + 11;
  const std::string id = reply.substr(tag, reply.find('>', tag) - tag);
  // Account 1 exists on this server, so its career is taken. It is free if it belongs to a server
  // unknown here, and so is account 2, which nobody has registered.
  EXPECT_FALSE(isFree("1", id));
  EXPECT_FALSE(isFree("1", "")) << "a save of old does not name its server";
  EXPECT_TRUE(isFree("1", "elsewhere"));
  EXPECT_TRUE(isFree("2", id));
}

TEST_F(AccountServerTest, GuessesSentAtOnceDoNotOutrunTheLock) {
  std::vector<HttpRequest> guesses;
  for (int i = 0; i < 30; ++i) {
    const TestAccount guess{anne.email, std::to_string(i)};
    guesses.push_back(HttpRequest::Post(server.Url() + "/Game/Server.php", guess.Form("Login")));
  }
  int judged = 0;
  for (HttpRequest& each : guesses) judged += Str::Contains(Finished(std::move(each)).Body(), "WrongLogin");
  // The lock falls after ten wrong passwords. A few guesses already under way may still be judged,
  // but if failures were counted only after answering, all 30 could be.
  EXPECT_GE(judged, 10);
  EXPECT_LT(judged, 20);
}

TEST_F(AccountServerTest, AChangedPasswordReplacesTheOldOneAndVoidsAMailedLink) {
  // The link is mailed before the password changes, so it is still unused when the change makes it
  // void.
  anne.Post("SendResetPassword", {{"lang", "EN"}});
  EXPECT_EQ(anne.Post("ChangePassword", {{"NewPassword", Encoding::Md5("efgh")}}), "<CHANGE_OK>");
  EXPECT_FALSE(CanLogIn(anne));
  EXPECT_TRUE(CanLogIn({anne.email, "efgh"}));
  EXPECT_TRUE(Str::Contains(Finished(HttpRequest::Get(server.TakeMailedLink())).Body(), "used up"));
}

TEST_F(AccountServerTest, AResetLinkWorksOnceAndWithinTheHour) {
  // The answer is the same whether or not the account exists. Splitting a mailed link gives the
  // address and the token; without a mail there is only one piece.
  const auto ask = [&](const TestAccount& account) {
    EXPECT_EQ(account.Post("SendResetPassword", {{"lang", "EN"}}), "<SEND_RESETPASSWORD_OK>");
    return Str::Split(server.TakeMailedLink(), "?token=");
  };
  // The server's answer to the form is ignored: whether the new password logs in decides.
  const auto resets = [&](const std::vector<std::string>& link, const std::string& password) {
    Finished(HttpRequest::Post(link.at(0), {{"token", link.at(1)}, {"password", password}}));
    return CanLogIn({anne.email, password});
  };
  EXPECT_EQ(ask({"nobody@example.org"}).size(), 1);
  const auto link = ask(anne);
  // A password that is refused does not use up the link, which works on the next try.
  EXPECT_FALSE(resets(link, "abc"));
  EXPECT_TRUE(resets(link, "first"));
  EXPECT_FALSE(resets(link, "second"));

  const auto stale = ask(anne);
  DateTime::SetClock(DateTime::UtcNow().AddDays(1));
  server.Start();
  EXPECT_FALSE(resets(stale, "third"));
}

TEST_F(AccountServerTest, ADeletedAccountLeavesNothingToItsSuccessor) {
  anne.StoreSave("old");
  server.Run({"grant", anne.email, "gold=5"});
  EXPECT_EQ(anne.Post("DeleteAccount"), "<OK>");
  EXPECT_FALSE(CanLogIn(anne));
  // The same address gets a new number, so whatever was filed under number 1 cannot pass to it.
  EXPECT_EQ(anne.Register(), 2);
  EXPECT_EQ(StoredSave(), "");
}

TEST_F(AccountServerTest, OperatorGrantsCodesAndBans) {
  server.Run({"grant", anne.email, "gold=500"});
  server.Run({"ban", anne.email, "until Monday"});
  // None of these may leave a trace: the login below delivers gold=500 alone.
  for (const char* item : {"gold=<OK>", "gold=0", "plans=9999-50", "plans=304-101", "sku_brivane_gold_50"}) {
    EXPECT_THROW(server.Run({"grant", anne.email, item}), std::runtime_error) << item;
  }
  EXPECT_THROW(server.Run({"code", "gold_500"}), std::runtime_error);
  const std::string reply = anne.Post("Login");
  EXPECT_EQ(Block(reply, "ADD_SKU_ITEMS"), "gold=500");
  EXPECT_TRUE(Str::Contains(reply, "<BAN_INFO=until Monday>"));

  server.Run({"grant", anne.email, "(prize)rubins=2"});
  // Clears only what the last login delivered. The rubins were granted after it and must still
  // arrive.
  anne.Post("ResetAddSkuItems");
  EXPECT_EQ(Block(anne.Post("Login"), "ADD_SKU_ITEMS"), "(prize)rubins=2");
  // Here the request names what was delivered, so the second one finds it gone and fails.
  const HttpFields delivery{{"Items", "(prize)rubins=2"}};
  EXPECT_EQ(anne.Post("ResetAddSkuItems", delivery), "<OK>");
  EXPECT_TRUE(anne.Post("ResetAddSkuItems", delivery).starts_with("<ERROR")) << "another device has taken it";

  // The code is typed in lower case and is good for two uses. Anne cannot take both, so one is
  // left for mary, and jack comes too late.
  const HttpFields code{{"Code", Str::ToLower(server.Run({"code", "sku_brivane_gold_500", "2"}))}};
  const TestAccount mary{"mary@example.org"}, jack{"jack@example.org"};
  mary.Register();
  jack.Register();
  EXPECT_EQ(anne.Post("RedeemCode", code), "<OK><SKU=sku_brivane_gold_500>");
  EXPECT_EQ(anne.Post("RedeemCode", code), "<ERROR=tCloudErrorCodeUsed>");
  EXPECT_EQ(mary.Post("RedeemCode", code), "<OK><SKU=sku_brivane_gold_500>");
  EXPECT_EQ(jack.Post("RedeemCode", code), "<ERROR=tCloudErrorCodeUsed>");
}

TEST_F(AccountServerTest, ABackupOfARunningServerReplacesADamagedDatabase) {
  const std::string backup = DataFolder() + "/backup";
  ASSERT_EQ(anne.StoreSave("first"), "<SAVE_OK>");
  server.Run({"backup", backup});
  EXPECT_THROW(server.Run({"restore", backup}), std::runtime_error) << "it runs";
  std::filesystem::create_directory_symlink(server.DataFolder(), DataFolder() + "/link");
  // A target inside the data folder is refused, even when it is reached through a link whose path
  // looks different.
  for (const auto& inside : {server.DataFolder().string() + "/files/monday", DataFolder() + "/link/monday"}) {
    EXPECT_THROW(server.Run({"backup", inside}), std::runtime_error) << inside;
  }
  // Mary registers after the backup, so the restored database knows nothing of her number, yet it
  // must not be given out again.
  const int later = TestAccount{"mary@example.org"}.Register();
  ASSERT_EQ(anne.StoreSave("second"), "<SAVE_OK>");
  server.Kill();
  server.Run({"accounts"});  // Brings what was written last into the file.
  const std::filesystem::path database = server.DataFolder() / "galleonix.db";
  // Opening for reading as well keeps the file from being emptied; only 60,000 bytes from offset
  // 8192 on are overwritten.
  std::fstream(database, std::ios::in | std::ios::out | std::ios::binary).seekp(8192) << std::string(60'000, 'x');
  EXPECT_THROW(server.Run({"accounts"}), std::runtime_error);

  // Each restore sets the former database aside, and the second must not overwrite what the first
  // put there.
  for (const char* former : {"replaced.db", "replaced-2.db"}) {
    server.Run({"restore", backup});
    EXPECT_TRUE(std::filesystem::exists(server.DataFolder() / former));
  }
  server.Start();
  EXPECT_EQ(StoredSave(), "first");
  EXPECT_GT(TestAccount{"jack@example.org"}.Register(), later) << "Mary's career must not become his";
}

TEST_F(AccountServerTest, AFolderThatWasCopiedByHandIsPutBackWhole) {
  ASSERT_EQ(anne.StoreSave("newest"), "<SAVE_OK>");
  server.Kill();
  const std::filesystem::path copy = DataFolder() + "/copy", broken = DataFolder() + "/broken";
  std::filesystem::copy(server.DataFolder(), copy, std::filesystem::copy_options::recursive);
  std::filesystem::remove_all(server.DataFolder());
  // The copied files are made read-only, and the restored ones must not take that over.
  constexpr auto kReadOnly = std::filesystem::perms::owner_read;
  for (const auto& file : std::filesystem::directory_iterator(copy)) permissions(file.path(), kReadOnly);
  server.Run({"restore", copy});
  EXPECT_NE(status(server.DataFolder() / "key.pem").permissions(), kReadOnly);
  std::filesystem::create_directory(broken);
  std::ofstream(broken / "galleonix.db") << "This is no database.";
  // The refused restore must leave the good one before it untouched, as the save read below shows.
  EXPECT_THROW(server.Run({"restore", broken}), std::runtime_error);
  server.Start();
  EXPECT_EQ(StoredSave(), "newest");
}

TEST_F(AccountServerTest, MisspeltOptionsAreRefused) {
  // The command after each option is a valid one, so the exception comes from the option.
  for (const std::vector<std::string>& options : std::vector<std::vector<std::string>>{
           {"--smtp", "localhost:25"}, {"--listen", "localhost"}, {"--other-region", "west=https://a.org:7444"}}) {
    EXPECT_THROW(server.Run({options[0], options[1], "accounts"}), std::runtime_error) << options[0];
  }
}

TEST_F(AccountServerTest, ChallengesRunFromYesterdayWithRisingIds) {
  const std::vector<std::string> fields = Str::Split(Block(anne.Post("Login"), "CHALLANGE"), ';');
  // Nine challenges of three fields each: the id, the date and one that is not checked here. The
  // first is dated yesterday, the second today and the ninth a week from today.
  ASSERT_EQ(fields.size(), 27);
  for (int day = 0; day < 9; ++day) {
    EXPECT_EQ(Str::ParseInt(fields[day * 3]), *Str::ParseInt(fields[0]) + day);
    EXPECT_EQ(DateTime::Parse(fields[day * 3 + 1]), DateTime::UtcNow().Date().AddDays(day - 1));
  }
}

TEST_F(AccountServerTest, ServesFilesFromItsFoldersOnly) {
  const std::filesystem::path files = server.DataFolder() / "files";
  for (const char* store : {"iOS", "Android"}) std::filesystem::create_directories(files / "Galleonix" / store);
  std::ofstream(files / "Galleonix/iOS/GameConfig.txt") << "ours";
  std::ofstream(files / "Galleonix/Android/GameConfig.txt")
      << "";  // As a shell makes it for what it is about to fetch.
  // The link itself lies in the served folder but leads to a file outside it, so it must not be
  // followed.
  std::filesystem::create_symlink(server.DataFolder() / "key.pem", files / "link");
  EXPECT_EQ(Get("/Galleonix/iOS/GameConfig.txt").Body(), "ours");
  EXPECT_TRUE(Str::Contains(Get("/Galleonix/Android/GameConfig.txt").Body(), "GameID = Galleonix"));
  // %2F is an encoded slash, so the first path becomes "/../key.pem" once decoded; a check made
  // before decoding would not notice it. A folder, too, is answered with 404.
  for (const char* path : {"/..%2Fkey.pem", "/Galleonix/..%2F..%2Fkey.pem", "//etc/passwd", "/link", "/Galleonix",
                           "/Galleonix/x/...txt"}) {
    EXPECT_EQ(Get(path).Status(), 404) << path;
  }
}

}  // namespace
