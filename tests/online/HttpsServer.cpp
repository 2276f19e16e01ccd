/*
 * A small HTTPS server on the loopback address, for tests that need a real connection. The
 * constructor makes an authority and a certificate signed by it, writes the authority to a PEM
 * file that a client can check against, and starts a thread. Run takes one connection after
 * another, and Serve reads one request from it, passes it to answer and writes the reply, whole,
 * cut short or not at all. The destructor ends the loop before it closes the listening socket.
 */
#include "tests/online/HttpsServer.h"

#include "engine/base/Errors.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <arpa/inet.h>
#include <csignal>
#include <sys/socket.h>
#include <unistd.h>

namespace {
using Key = std::shared_ptr<EVP_PKEY>;
using Certificate = std::shared_ptr<X509>;

Key NewKey() { return {EVP_EC_gen("P-256"), EVP_PKEY_free}; }

void Extend(X509* certificate, X509* issuer, int what, const std::string& value) {
    X509V3_CTX about;
    X509V3_set_ctx(&about, issuer, certificate, nullptr, nullptr, 0);
    X509_EXTENSION* const extension = X509V3_EXT_conf_nid(nullptr, &about, what, value.c_str());
    // Adds a copy at the end of the list, so the extension made here still has to be freed.
    X509_add_ext(certificate, extension, -1);
    X509_EXTENSION_free(extension);
}

// An authority vouches for itself.
Certificate Certify(const std::string& name, const Key& key, const Certificate& authority, const Key& authorityKey) {
    const Certificate certificate(X509_new(), X509_free);
    X509* const made = certificate.get();
    // Without an authority the certificate is its own issuer, and the caller passes its own key as
    // authorityKey.
    X509* const issuer = authority ? authority.get() : made;
    // Versions count from 0, so 2 means X.509 v3, the one that may have extensions.
    X509_set_version(made, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(made), authority ? 2 : 1);
    X509_gmtime_adj(X509_getm_notBefore(made), -86400);
    X509_gmtime_adj(X509_getm_notAfter(made), 86400);
    X509_set_pubkey(made, key.get());
    const auto* const letters = reinterpret_cast<const unsigned char*>(name.c_str());
    X509_NAME_add_entry_by_txt(X509_get_subject_name(made), "CN", MBSTRING_UTF8, letters, -1, -1, 0);
    X509_set_issuer_name(made, X509_get_subject_name(issuer));
    Extend(made, issuer, NID_basic_constraints, authority ? "critical,CA:FALSE" : "critical,CA:TRUE");
    if (authority) Extend(made, issuer, NID_subject_alt_name, (std::isdigit(name[0]) ? "IP:" : "DNS:") + name);
    // Comes last, because the signature covers everything set above.
    X509_sign(made, authorityKey.get(), EVP_sha256());
    return certificate;
}
}

HttpsServer::HttpsServer(const std::filesystem::path& folder, const std::string& name)
    : context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free) {
    // Writing to a client that has hung up would otherwise end the whole process; now the write
    // just fails.
    std::signal(SIGPIPE, SIG_IGN);
    const Key authorityKey = NewKey(), key = NewKey();
    const Certificate authority = Certify("Test authority", authorityKey, {}, authorityKey);
    const Certificate own = Certify(name, key, authority, authorityKey);
    SSL_CTX_use_certificate(context.get(), own.get());
    SSL_CTX_use_PrivateKey(context.get(), key.get());

    listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // The port is left at 0, so the system picks a free one, and getsockname tells which.
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof place;
    if (bind(listener, reinterpret_cast<sockaddr*>(&place), size) != 0 || listen(listener, 8) != 0)
        throw InvalidOperation("no port for the test server");
    getsockname(listener, reinterpret_cast<sockaddr*>(&place), &size);
    port = ntohs(place.sin_port);
    // The port in the name keeps servers that share a folder from overwriting each other's file.
    authorities = folder / ("authority-" + std::to_string(port) + ".pem");
    std::FILE* const file = std::fopen(authorities.c_str(), "w");
    PEM_write_X509(file, authority.get());
    std::fclose(file);
    thread = std::thread([this] { Run(); });
}

HttpsServer::~HttpsServer() {
    isOver = true;
    // Wakes the thread out of accept. The flag is set before, so the loop then ends, and the
    // socket is closed only when nobody uses it any more.
    shutdown(listener, SHUT_RDWR);
    thread.join();
    close(listener);
}

std::string HttpsServer::Origin() const { return "https://127.0.0.1:" + std::to_string(port); }

void HttpsServer::Run() {
    while (!isOver) {
        const int socket = accept(listener, nullptr, nullptr);
        if (socket < 0) continue;
        const std::unique_ptr<SSL, void (*)(SSL*)> line(SSL_new(context.get()), SSL_free);
        SSL_set_fd(line.get(), socket);
        // A client that breaks off the handshake, for instance over the certificate, is dropped,
        // and the next one gets its turn.
        if (SSL_accept(line.get()) == 1) Serve(line.get());
        // SSL_set_fd doesn't take over the socket, so it is closed here.
        close(socket);
    }
}

void HttpsServer::Serve(SSL* line) {
    std::string text;
    char part[16384];
    // A read may bring any part of the request, so the pieces are joined in text until enough is
    // there.
    const auto read = [&] {
        const int size = SSL_read(line, part, sizeof part);
        if (size > 0) text.append(part, size_t(size));
        return size > 0;
    };
    size_t head = 0;
    while ((head = text.find("\r\n\r\n")) == std::string::npos) if (!read()) return;
    HttpRequest request;
    size_t length = 0, at = text.find("\r\n");
    const size_t blank = text.find(' ');
    request.method = text.substr(0, blank);
    // In "GET /a HTTP/1.1" the blanks are at 3 and 6, and 6 - 3 - 1 = 2 letters give "/a".
    request.address = text.substr(blank + 1, text.find(' ', blank + 1) - blank - 1);
    // at is the end of the line read last. The last header ends where the empty line begins, so at
    // then equals head; without headers it does so from the start.
    while (at < head) {
        const size_t begin = at + 2, colon = text.find(": ", begin);
        at = text.find("\r\n", begin);
        const std::string name = text.substr(begin, colon - begin), value = text.substr(colon + 2, at - colon - 2);
        request.headers.emplace_back(name, value);
        // Found only in this spelling. Without it the length is 0 and no body is waited for.
        if (name == "Content-Length") length = std::stoul(value);
    }
    while (text.size() < head + 4 + length) if (!read()) return;
    request.body = text.substr(head + 4);

    const HttpAnswer given = answer(request);
    if (given.status == 0) {                             // waits until the other side has had enough
        while (read()) {}
        return;
    }
    // The length promised includes the padding, which follows the body as spaces.
    std::string reply = "HTTP/1.1 " + std::to_string(given.status)
        + " X\r\nConnection: close\r\nContent-Length: " + std::to_string(given.body.size() + padding) + "\r\n";
    for (const auto& [name, value] : given.headers) reply += name + ": " + value + "\r\n";
    reply += "\r\n" + given.body;
    // The promised length stays while the reply is cut: of a body of 10 bytes, 10 / 2 + 1 = 6 are
    // missing and 4 arrive. Without a body only "HTTP/" is sent.
    if (!given.arrived) reply.resize(given.body.empty() ? 5 : reply.size() - given.body.size() / 2 - 1);
    SSL_write(line, reply.data(), int(reply.size()));
    if (!given.arrived) return;
    const std::string filling(1 << 16, ' ');
    // Goes out in pieces of up to 65536 bytes: a padding of 100000 makes one full piece and one of
    // 34464. A client that leaves early ends the loop.
    for (size_t left = padding; left > 0;) {
        const int sent = SSL_write(line, filling.data(), int(std::min(left, filling.size())));
        if (sent <= 0) return;
        left -= size_t(sent);
    }
    SSL_shutdown(line);
}
