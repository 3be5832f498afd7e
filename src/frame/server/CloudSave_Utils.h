#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

/// The text tools for talking to the account and web server: digests, Base64, and the readers of
/// its tag-marked replies. A reader that does not find its marker answers false and empties its
/// outputs.
class CloudSave_Utils {
public:
  // Digests, as 32 lower-case hexadecimal digits.
  static std::string MD5_encrypt(std::string_view input);
  static std::string MD5_encryptWithSalt(std::string_view input);

  // The protocol's cipher layer is switched off: these return their input, or its plain digest.
  static std::string AES_encrypt(std::string_view input, bool MD5 = false);
  static std::string AES_decrypt(std::string_view input);
  static std::string RSA_encrypt(std::string_view toBeEncrypted);

  static std::string EncodeBase64(std::string_view plain);
  /// Empty for a text that is not Base64.
  static std::string DecodeBase64(std::string_view encoded);

  /// The text of the first "<tag>...</tag>" block.
  static bool GetValueInsideTag(std::string_view text, std::string_view tag, std::string& value);
  static std::vector<std::string> GetValuesInsideTags(std::string_view text, std::string_view tag);
  /// The text from a marker such as "<SKU=" up to the next ">".
  static bool GetValueOfTag(std::string_view text, std::string_view valTag, std::string& outval);
  static bool GetIntValueOfTag(std::string_view text, std::string_view valTag, int& outval);
  /// Reads "<ERROR=key#extension>".
  static bool ParseErrorCode(std::string_view text, std::string& errorText, std::string& errorExtCode);
  /// Reads "a=1,b=2".
  static std::map<std::string, std::string> ParseKeysAssignedValues(std::string_view text, char delimeter);

  static std::string GetUrlWithSecureProtocol(std::string_view url);
  /// The browser build may only talk to its own host, so it goes through a proxy script there.
  static std::string GetWebGLUrlProxy(std::string_view url);
  static std::string GenRandomString(int len);
  static bool TestValidEmailFormat(std::string_view email);
};
