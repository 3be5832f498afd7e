/*
 * Checks the text helpers of the cloud save, which need neither the engine nor a server. They are
 * static functions that take apart the tagged replies, encode and escape text, and judge
 * addresses. Many of the cases are malformed on purpose, to pin down what a caller gets then:
 * mostly false or an empty result, with the output arguments overwritten rather than left as they
 * were.
 */
#include "frame/platform/Platform.h"
#include "frame/server/CloudSave_Utils.h"

#include <gtest/gtest.h>

namespace {

using Utils = CloudSave_Utils;

TEST(CloudSave_UtilsTest, DigestsAndBase64MatchTheStandards) {
  // With true as its second argument, AES_encrypt gives a digest in lower-case hex digits and no
  // text that could be decrypted.
  EXPECT_EQ(Utils::AES_encrypt("abc", true), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(Utils::EncodeBase64("fooba"), "Zm9vYmE=");
  // The lengths from 0 to 3 go through every kind of padding: none, two signs, one sign and none
  // again.
  for (const char* text : {"", "f", "fo", "foo", "Señor"})
    EXPECT_EQ(Utils::DecodeBase64(Utils::EncodeBase64(text)), text);
  // Missing padding, foreign characters and padding in the wrong place all give an empty text,
  // which cannot be told from an encoded empty one.
  for (const char* bad : {"Zm9", "Zm9v!!!!", "Z===", "Zg==Zg==", "===="})
    EXPECT_EQ(Utils::DecodeBase64(bad), "") << bad;
}

TEST(CloudSave_UtilsTest, BlocksNeedTheirClosingTag) {
  std::string value = "old";
  // The closing tag stands before the opening one and does not count. The old value is emptied all
  // the same.
  EXPECT_FALSE(Utils::GetValueInsideTag("</A><A>x", "A", value));
  EXPECT_EQ(value, "");
  // An empty block counts as a value, while the last one, never closed, is left out.
  EXPECT_EQ(Utils::GetValuesInsideTags("<A>1</A>-<A></A><A>3", "A"), (std::vector<std::string>{"1", ""}));
}

TEST(CloudSave_UtilsTest, AValueThatIsNoIntegerIsNotFound) {
  int number = 0;
  EXPECT_TRUE(Utils::GetIntValueOfTag("<ID=-12><N=3>", "<ID=", number));
  EXPECT_EQ(number, -12);
  // Letters, a number too large for an int, no digits, a missing end and an empty reply all fail,
  // and each sets the number to 0.
  for (const char* reply : {"<ID=abc>", "<ID=99999999999>", "<ID=>", "<ID=5", ""}) {
    EXPECT_FALSE(Utils::GetIntValueOfTag(reply, "<ID=", number)) << reply;
    EXPECT_EQ(number, 0);
  }
}

TEST(CloudSave_UtilsTest, ErrorsSplitAtTheFirstHash) {
  // Only the first hash divides, so the extension may hold others. Without the closing bracket the
  // whole reply becomes the text, so that an error is still reported.
  const std::array<std::string, 3> cases[] = {{"x<ERROR=tKey>", "tKey", ""},
                                              {"<ERROR=tKey#a#b>", "tKey", "a#b"},
                                              {"<ERROR=cut", "<ERROR=cut", ""},
                                              {"<OK>", "", ""}};
  for (const auto& [reply, key, extension] : cases) {
    std::string text = "old", code = "old";
    EXPECT_EQ(Utils::ParseErrorCode(reply, text, code), !key.empty());
    EXPECT_EQ(text, key);
    EXPECT_EQ(code, extension);
  }
}

TEST(CloudSave_UtilsTest, ListsAddressesAndEmails) {
  const std::map<std::string, std::string> pairs = {{"a", "3"}, {"b", "2"}, {"c", ""}};
  // Blanks around names and values go, empty entries are skipped, a name without a sign gets an
  // empty value, and the later a=3 replaces a=1.
  EXPECT_EQ(Utils::ParseKeysAssignedValues("a=1, b = 2 ,,c,a=3", ','), pairs);

  EXPECT_EQ(Utils::GetUrlWithSecureProtocol("HTTP://host/a"), "https://host/a");
  EXPECT_EQ(Utils::GetUrlWithSecureProtocol("HTTPS://host"), "HTTPS://host");
  EXPECT_EQ(Utils::GetUrlWithSecureProtocol("host"), "https://host");

  // The check is a loose one: a single @ and after it a dot that is not the last character. What
  // stands before the @ may even be empty.
  for (const char* good : {"a@b.c", "@b.c"}) EXPECT_TRUE(Utils::TestValidEmailFormat(good)) << good;
  for (const char* bad : {"a.b@c", "a@b.", "a@b@c.d", ""}) EXPECT_FALSE(Utils::TestValidEmailFormat(bad)) << bad;
}

TEST(CloudSave_UtilsTest, OnlyABrowserGoesThroughTheProxy) {
  EXPECT_EQ(Utils::GetWebGLUrlProxy("https://localhost/a"), "https://localhost/a");
  Platform::webGL = true;
  EXPECT_TRUE(Utils::GetWebGLUrlProxy("https://localhost/a").starts_with("https://localhost/WebGLProxy.php?url=%2"));
  // The flag is shared by the whole process, so it has to be put back for the tests that follow.
  Platform::webGL = false;
}

TEST(CloudSave_UtilsTest, ARandomStringDrawsOnAllCapitalsAndDigits) {
  // With 2000 even draws, the chance that any of the 36 characters is missing is far below one in
  // a billion billion. Sorting brings equal ones together, as unique only drops neighbours.
  std::string text = Utils::GenRandomString(2000);
  EXPECT_EQ(text.size(), 2000u);
  std::ranges::sort(text);
  text.erase(std::unique(text.begin(), text.end()), text.end());
  EXPECT_EQ(text, "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ");
  EXPECT_EQ(Utils::GenRandomString(-1), "");
}

}  // namespace
