/*
 * Builds one message with its headers and hands it to an SMTP server through libcurl or, when no
 * SMTP URL is set, to a new file in the outbox folder. Each write to the outbox first deletes the
 * files there that have grown too old. Both ways finish within the call, so a failure reaches the
 * caller as an exception.
 */
#include "server/base/Mail.h"

#include <curl/curl.h>
#include <fmt/chrono.h>

#include <fstream>

#include "engine/core/Str.h"
#include "server/ServerOptions.h"
#include "server/base/Clock.h"
#include "server/base/Crypto.h"

namespace {

constexpr long kSmtpSeconds = 20;
constexpr std::chrono::hours kOutboxTime(24);

/// Every link that the server mails is dead long before that.
void ClearOld(const std::filesystem::path& outbox) {
  for (const std::filesystem::directory_entry& mail : std::filesystem::directory_iterator(outbox)) {
    // The file may vanish meanwhile, for instance by another thread's sweep; the error lands in
    // `taken` and the file is passed over.
    std::error_code taken;
    const auto written = mail.last_write_time(taken);
    if (!taken && std::filesystem::file_time_type::clock::now() - written > kOutboxTime) remove(mail.path(), taken);
  }
}

void LeaveInOutbox(const std::filesystem::path& outbox, const std::string& message) {
  std::filesystem::create_directories(outbox);
  ClearOld(outbox);
  std::ofstream file(outbox / fmt::format("{}-{}.eml", Clock::Now(), Crypto::RandomText(8)));
  // The flush brings a full disk to light here, while the stream can still report it.
  if (!(file << message << std::flush)) throw std::runtime_error("the outbox cannot be written");
}

void SendBySmtp(const ServerOptions& options, const std::string& to, std::string message) {
  const std::unique_ptr<CURL, void (*)(CURL*)> curl(curl_easy_init(), curl_easy_cleanup);
  const std::unique_ptr<curl_slist, void (*)(curl_slist*)> recipients(curl_slist_append(nullptr, to.c_str()),
                                                                      curl_slist_free_all);
  // Reads straight from `message`, which therefore has to outlive the transfer.
  const std::unique_ptr<FILE, int (*)(FILE*)> source(fmemopen(message.data(), message.size(), "r"), std::fclose);
  const bool staysOnThisMachine = Str::Split(options.smtpUrl, ':').at(1) == "//localhost";
  curl_easy_setopt(curl.get(), CURLOPT_URL, options.smtpUrl.c_str());
  curl_easy_setopt(curl.get(), CURLOPT_PROTOCOLS_STR, "smtp,smtps");
  curl_easy_setopt(curl.get(), CURLOPT_USE_SSL, long(staysOnThisMachine ? CURLUSESSL_NONE : CURLUSESSL_ALL));
  curl_easy_setopt(curl.get(), CURLOPT_NETRC, long(CURL_NETRC_OPTIONAL));
  curl_easy_setopt(curl.get(), CURLOPT_MAIL_FROM, options.mailFrom.c_str());
  curl_easy_setopt(curl.get(), CURLOPT_MAIL_RCPT, recipients.get());
  curl_easy_setopt(curl.get(), CURLOPT_UPLOAD, 1L);
  curl_easy_setopt(curl.get(), CURLOPT_READDATA, source.get());
  curl_easy_setopt(curl.get(), CURLOPT_TIMEOUT, kSmtpSeconds);
  // Without it libcurl may time out name lookups by a signal, which does not go with several
  // threads.
  curl_easy_setopt(curl.get(), CURLOPT_NOSIGNAL, 1L);
  if (const CURLcode status = curl_easy_perform(curl.get()); status != CURLE_OK) {
    throw std::runtime_error(fmt::format("mail: {}", curl_easy_strerror(status)));
  }
}

}  // namespace

void SendMail(const ServerOptions& options, const std::string& to, const std::string& subject,
              const std::string& text) {
  const std::string message = fmt::format(
      "Date: {:%a, %d %b %Y %H:%M:%S} +0000\nFrom: Galleonix <{}>\nTo: <{}>\nSubject: {}\n"
      "MIME-Version: 1.0\nContent-Type: text/plain; charset=utf-8\nContent-Transfer-Encoding: 8bit\n\n{}\n",
      fmt::gmtime(std::time_t(Clock::Now())), options.mailFrom, to, subject, text);
  if (options.smtpUrl.empty()) return LeaveInOutbox(options.data / "outbox", message);
  // SMTP ends its lines with CR LF; the outbox copy keeps plain line feeds.
  SendBySmtp(options, to, Str::Replace(message, "\n", "\r\n"));
}
