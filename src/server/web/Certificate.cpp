/*
 * Keeps a TLS key and certificate in two PEM files and presents them to each new connection. The
 * constructor makes the pair when there is no certificate file, then loads it through `Read`, as a
 * later renewal does. `Read` parses the files into a new `Identity`, which is not altered
 * afterwards, and swaps it in under the mutex. `Show` copies the shared pointer under the same
 * mutex, so a handshake keeps its pair alive while another takes its place.
 */
#include "server/web/Certificate.h"

#include <arpa/inet.h>
#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "server/base/Clock.h"
#include "server/base/Crypto.h"

namespace {

namespace fs = std::filesystem;
using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Signed = std::unique_ptr<X509, decltype(&X509_free)>;
using File = std::unique_ptr<FILE, int (*)(FILE*)>;

constexpr int kValidDays = 20 * 365;
constexpr int kDaysToRenew = 30;

void Require(bool succeeded) {
  if (!succeeded) throw std::runtime_error("no certificate can be made");
}

// `in6_addr` has 16 bytes, so it has room for the result of either family.
bool IsAddress(const std::string& host) {
  in6_addr parsed;
  return inet_pton(AF_INET, host.c_str(), &parsed) == 1 || inet_pton(AF_INET6, host.c_str(), &parsed) == 1;
}

void Extend(X509& certificate, int kind, const std::string& value) {
  const std::unique_ptr<X509_EXTENSION, decltype(&X509_EXTENSION_free)> extension(
      X509V3_EXT_conf_nid(nullptr, nullptr, kind, value.c_str()), X509_EXTENSION_free);
  // The certificate takes a copy of the extension, so ours is still freed here. The -1 appends it.
  Require(extension && X509_add_ext(&certificate, extension.get(), -1));
}

Signed SelfSign(EVP_PKEY& key, const std::string& host) {
  Signed certificate(X509_new(), X509_free);
  X509_set_version(certificate.get(), X509_VERSION_3);
  ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), 1);
  // It is valid from a day ago, so that a peer whose clock runs behind does not find it not yet
  // valid.
  X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -Clock::kDay);
  X509_time_adj_ex(X509_getm_notAfter(certificate.get()), kValidDays, 0, nullptr);
  // The serial number is always 1, so the random part of the title is what tells two such
  // certificates apart by issuer and serial.
  const std::string title = "Galleonix server " + Crypto::RandomText(8);
  X509_NAME* name = X509_get_subject_name(certificate.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>(title.c_str()), -1, -1,
                             0);
  X509_set_issuer_name(certificate.get(), name);
  X509_set_pubkey(certificate.get(), &key);
  // Players trust this certificate, so it must not be able to vouch for others.
  Extend(*certificate, NID_basic_constraints, "critical,CA:FALSE");
  Extend(*certificate, NID_subject_alt_name,
         fmt::format("DNS:localhost,IP:127.0.0.1,IP:::1,{}:{}", IsAddress(host) ? "IP" : "DNS", host));
  // Signing comes last because the signature covers all that is set above. The result is the
  // signature's length, or 0 on failure.
  Require(X509_sign(certificate.get(), &key, EVP_sha256()));
  return certificate;
}

// The bytes are forced to the disk under a draft name before the rename, so `path` holds either
// its former content or the whole new one, even after a crash.
void WriteWhole(const fs::path& path, const std::function<int(FILE*)>& write) {
  const fs::path draft = path.string() + ".new";
  const File file(std::fopen(draft.c_str(), "w"), std::fclose);
  Require(file && write(file.get()) && std::fflush(file.get()) == 0 && fsync(fileno(file.get())) == 0);
  fs::rename(draft, path);
}

File Open(const fs::path& path) { return {std::fopen(path.c_str(), "r"), std::fclose}; }

// OpenSSL gives 1 for a match, 0 for none and a negative number for an error, so only 1 counts.
bool Names(X509& certificate, const std::string& host) {
  return (IsAddress(host) ? X509_check_ip_asc(&certificate, host.c_str(), 0)
                          : X509_check_host(&certificate, host.c_str(), 0, 0, nullptr)) == 1;
}

void WarnOfExpiry(const fs::path& file, const X509& certificate) {
  const ASN1_TIME* end = X509_get0_notAfter(&certificate);
  int days = 0, seconds = 0;
  tm date{};
  // The null start stands for the present moment. With 29 days and 23 hours left `days` is 29,
  // which warns; with 30 full days it does not.
  if (!ASN1_TIME_diff(&days, &seconds, nullptr, end) || !ASN1_TIME_to_tm(end, &date) || days >= kDaysToRenew) return;
  const std::string day = Clock::DateText(timegm(&date));
  // Both parts carry the same sign: an end that passed an hour ago gives 0 days and -3600 seconds,
  // so `days` alone would miss it.
  if (days < 0 || seconds < 0) {
    Log::Warning("{} has expired on {}: nobody can connect until you renew it", file.string(), day);
  } else {
    Log::Warning("{} expires on {}: renew it in time", file.string(), day);
  }
}

}  // namespace

struct Certificate::Identity {
  Identity(const fs::path& file, const fs::path& keyFile) {
    // Without a callback OpenSSL would ask for a passphrase on the terminal and hold up the
    // server. This one makes an encrypted key fail to load instead.
    const auto refuseToAsk = [](char*, int, int, void*) { return -1; };
    if (const File pem = Open(keyFile)) key.reset(PEM_read_PrivateKey(pem.get(), nullptr, refuseToAsk, nullptr));
    if (const File pem = Open(file)) {
      // The first certificate is the server's own, and those after it are sent along as its chain,
      // in the order of the file.
      certificate.reset(PEM_read_X509(pem.get(), nullptr, nullptr, nullptr));
      while (X509* issuer = PEM_read_X509(pem.get(), nullptr, nullptr, nullptr)) sk_X509_push(issuers.get(), issuer);
    }
    // The loop above ends on a failed read, which leaves an error in this thread's queue, where a
    // later TLS call could take it for its own.
    ERR_clear_error();
    if (key && certificate && X509_check_private_key(certificate.get(), key.get()) == 1) return;
    throw std::runtime_error(fmt::format("{} and {} cannot be used, or are no pair", file.string(), keyFile.string()));
  }

  Key key{nullptr, EVP_PKEY_free};
  Signed certificate{nullptr, X509_free};
  std::unique_ptr<STACK_OF(X509), void (*)(STACK_OF(X509)*)> issuers{
      sk_X509_new_null(), [](STACK_OF(X509) * all) { sk_X509_pop_free(all, X509_free); }};
};

Certificate::Certificate(const fs::path& folder, std::string host)
    : file(folder / "certificate.pem"), keyFile(folder / "key.pem"), host(std::move(host)) {
  // A link that leads nowhere is the operator's all the same.
  if (!fs::exists(fs::symlink_status(file))) Make();
  Read();
}

void Certificate::Make() const {
  const Key key(EVP_EC_gen("P-256"), EVP_PKEY_free);
  Require(key != nullptr);
  const Signed certificate = SelfSign(*key, host);
  // The key goes first because the constructor looks only for the certificate. After a crash
  // between the two writes there is none, so the next start makes both again.
  WriteWhole(keyFile,
             [&](FILE* out) { return PEM_write_PrivateKey(out, key.get(), nullptr, nullptr, 0, nullptr, nullptr); });
  WriteWhole(file, [&](FILE* out) { return PEM_write_X509(out, certificate.get()); });
}

void Certificate::Read() {
  const auto read = std::make_shared<const Identity>(file, keyFile);
  if (!Names(*read->certificate, host))
    Log::Warning("{} is not for {}: delete it, and the next start makes a new one", file.string(), host);
  WarnOfExpiry(file, *read->certificate);
  // The files are read before the lock is taken, so handshakes wait for no more than the swap of a
  // pointer.
  const std::lock_guard lock(mutex);
  identity = read;
}

bool Certificate::Show(SSL& connection) const {
  std::unique_lock lock(mutex);
  const std::shared_ptr<const Identity> shown = identity;
  lock.unlock();
  // The connection takes references of its own, so the identity may go once this returns. The
  // final 1 replaces a pair that the connection already has.
  return SSL_use_cert_and_key(&connection, shown->certificate.get(), shown->key.get(), shown->issuers.get(), 1) == 1;
}
