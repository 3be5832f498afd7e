/*
 * Runs an HTTPS server inside this process, with a new self-signed certificate for each instance.
 * The constructor binds a port, starts the thread that answers requests, and returns once the
 * server runs, so Url holds at once. Trust writes the certificate to a file and names that file in
 * the settings, which a client must read before it can accept the server.
 */
#include "harness/LoopbackServer.h"

#include <fmt/core.h>
#include <httplib.h>

#include "engine/services/Device.h"
#include "engine/services/Settings.h"

namespace {

/// A self-signed certificate for 127.0.0.1.
struct Identity {
  Identity() {
    X509_set_version(certificate.get(), X509_VERSION_3);
    // Valid from a minute ago, which tolerates a slightly slow clock, until an hour from now.
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1,
                               0);
    X509_set_issuer_name(certificate.get(), name);
    X509_set_pubkey(certificate.get(), key.get());
    X509_sign(certificate.get(), key.get(), EVP_sha256());
  }

  void Trust() const {
    const std::string path = Device::DataFolder() / "trusted.pem";
    const std::unique_ptr<BIO, decltype(&BIO_free)> file(BIO_new_file(path.c_str(), "w"), BIO_free);
    PEM_write_bio_X509(file.get(), certificate.get());
    Settings::Set("trusted_certificate", path);
  }

  std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key{EVP_EC_gen("P-256"), EVP_PKEY_free};
  std::unique_ptr<X509, decltype(&X509_free)> certificate{X509_new(), X509_free};
};

}  // namespace

// Built in this order and destroyed in reverse: the server needs the identity, the port needs the
// server, and the thread is joined while the server still exists.
struct LoopbackServer::Parts {
  Identity identity;
  httplib::SSLServer server{identity.certificate.get(), identity.key.get()};
  int port = server.bind_to_any_port("127.0.0.1");
  std::jthread serving;
};

LoopbackServer::LoopbackServer() : parts(std::make_unique<Parts>()) {
  parts->server.set_keep_alive_max_count(1);
  parts->serving = std::jthread([this] { parts->server.listen_after_bind(); });
  while (!parts->server.is_running()) std::this_thread::yield();
}

// The thread stays in its listening call until this; joining it would otherwise never end.
LoopbackServer::~LoopbackServer() { parts->server.stop(); }

void LoopbackServer::Trust() const { parts->identity.Trust(); }

std::string LoopbackServer::Url(const std::string& path, const char* host) const {
  return fmt::format("https://{}:{}{}", host, parts->port, path);
}

void LoopbackServer::Serve(const std::string& path, const std::string& text) {
  parts->server.Get(path, [text](const httplib::Request&, httplib::Response& reply) { reply.body = text; });
}

httplib::Server& LoopbackServer::Routes() { return parts->server; }
