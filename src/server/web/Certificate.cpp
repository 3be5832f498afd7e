#include "server/web/Certificate.h"

#include <arpa/inet.h>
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

void Require(bool succeeded) {
  if (!succeeded) throw std::runtime_error("no certificate can be made");
}

bool IsAddress(const std::string& host) {
  in6_addr parsed;
  return inet_pton(AF_INET, host.c_str(), &parsed) == 1 || inet_pton(AF_INET6, host.c_str(), &parsed) == 1;
}

void Extend(X509& certificate, int kind, const std::string& value) {
  const std::unique_ptr<X509_EXTENSION, decltype(&X509_EXTENSION_free)> extension(
      X509V3_EXT_conf_nid(nullptr, nullptr, kind, value.c_str()), X509_EXTENSION_free);
  Require(extension && X509_add_ext(&certificate, extension.get(), -1));
}

Signed SelfSign(EVP_PKEY& key, const std::string& host) {
  Signed certificate(X509_new(), X509_free);
  X509_set_version(certificate.get(), X509_VERSION_3);
  ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), 1);
  X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -Clock::kDay);
  X509_time_adj_ex(X509_getm_notAfter(certificate.get()), kValidDays, 0, nullptr);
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
  Require(X509_sign(certificate.get(), &key, EVP_sha256()));
  return certificate;
}

void WriteWhole(const fs::path& path, const std::function<int(FILE*)>& write) {
  const fs::path draft = path.string() + ".new";
  const File file(std::fopen(draft.c_str(), "w"), std::fclose);
  Require(file && write(file.get()) && std::fflush(file.get()) == 0 && fsync(fileno(file.get())) == 0);
  fs::rename(draft, path);
}

bool Names(const fs::path& path, const std::string& host) {
  const File file(std::fopen(path.c_str(), "r"), std::fclose);
  const Signed certificate(file ? PEM_read_X509(file.get(), nullptr, nullptr, nullptr) : nullptr, X509_free);
  if (!certificate) return false;
  return (IsAddress(host) ? X509_check_ip_asc(certificate.get(), host.c_str(), 0)
                          : X509_check_host(certificate.get(), host.c_str(), 0, 0, nullptr)) == 1;
}

}  // namespace

Certificate::Certificate(const fs::path& folder, const std::string& host)
    : file(folder / "certificate.pem"), keyFile(folder / "key.pem") {
  if (fs::exists(file)) {
    if (!Names(file, host)) Log::Warning("{} is not for {}: delete it to have a new one made", file.string(), host);
    return;
  }
  const Key key(EVP_EC_gen("P-256"), EVP_PKEY_free);
  Require(key != nullptr);
  const Signed certificate = SelfSign(*key, host);
  WriteWhole(keyFile,
             [&](FILE* out) { return PEM_write_PrivateKey(out, key.get(), nullptr, nullptr, 0, nullptr, nullptr); });
  WriteWhole(file, [&](FILE* out) { return PEM_write_X509(out, certificate.get()); });
}
