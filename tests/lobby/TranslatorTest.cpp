/*
 * Runs the chat translator against a loopback web service and checks what it makes of the reply
 * and how it asked. The line to translate is itself the reply, so each test spells out its answer
 * in the call. Configure has to come before Translate, since it writes the settings and turns the
 * option on. The service handles requests on its own threads, hence the mutex around the note of
 * the last one.
 */
#include <httplib.h>

#include <fstream>
#include <mutex>

#include "harness/LoopbackServer.h"
#include "lobby/chat/GoogleTranslator.h"
#include "support/ServerTest.h"
#include "ui/settings/MUI_data.h"

namespace {

/// Its service answers with the reply that a line spells out, and notes how it was asked.
class TranslatorTest : public ServerTest {
protected:
  TranslatorTest() {
    const auto echo = [this](const httplib::Request& request, httplib::Response& response) {
      const std::lock_guard lock(mutex);
      asked = fmt::format("{} {} {}", request.method, request.get_param_value("tl"),
                          request.get_header_value("user-agent"));
      const std::string line = request.get_param_value("q");
      // A reply that merely repeats the line counts as a failure, and this word provokes one.
      response.set_content(line == "same" ? R"([[["same"]]])" : line, "application/json");
    };
    service.Routes().Get("/translate", echo).Post("/translate", echo);
    service.Trust();
  }

  void Configure(const std::string& lines) {
    std::ofstream(DataFolder() + "/dev_mode") << "MultiplayerAutoTranslate = 1\n" << lines;
    MUI_data::Set(eCheck::autoTranslateChat, true);
  }

  std::string Address() const { return "CustomEditorTranslateAddress = " + service.Url("/translate") + "\n"; }

  std::string Translate(const std::string& line) {
    // Stays empty until the callback comes, which tells a missing answer from an empty text.
    std::optional<std::string> result;
    GoogleTranslator::Translate(line, [&](bool ok, const std::string& text) { result = ok ? text : "failed"; });
    EXPECT_TRUE(Await([&] { return result.has_value(); }));
    return result.value_or("");
  }

  std::string Asked() {
    const std::lock_guard lock(mutex);
    return asked;
  }

  std::mutex mutex;
  std::string asked;
  LoopbackServer service;
};

TEST_F(TranslatorTest, WithoutAnAddressALineStaysAsWritten) {
  Configure("");
  EXPECT_EQ(Translate("hola"), "hola");
  EXPECT_FALSE(GoogleTranslator::instance);
}

TEST_F(TranslatorTest, AllSentencesAreJoinedAndDecoded) {
  Configure(Address());
  // The first text of each sentence is taken, escapes are decoded and the null sentence is
  // skipped.
  EXPECT_EQ(Translate(R"([[["Say \"aye\". ","x"],["Rum \u0026 lime?","y"],[null]],null,"es"])"),
            R"([T] Say "aye". Rum & lime?)");
  EXPECT_TRUE(Asked().starts_with("GET EN Mozilla/5.0"));
  for (const char* reply : {"same", "[]", "<html>"}) EXPECT_EQ(Translate(reply), "failed") << reply;
}

TEST_F(TranslatorTest, AFormCanTakeThePlaceOfTheQuery) {
  Configure(Address() + "CustomEditorTranslatePOST = 1\nCustomEditorTranslateUseragent = parrot");
  EXPECT_EQ(Translate(R"([[["hello"]]])"), "[T] hello");
  EXPECT_EQ(Asked(), "POST en parrot");
}

TEST_F(TranslatorTest, AServiceThatHangsIsGivenUpOn) {
  Configure("CustomEditorTranslateAddress = " + server.Url());
  // A frozen server gives no answer, so only the translator's own timeout can end the wait.
  server.Freeze();
  EXPECT_EQ(Translate("hola"), "failed");
  EXPECT_TRUE(WasLogged("GoogleTranslator timeout"));
}

}  // namespace
