#include "Engine/Net/Encoding.h"
#include "Engine/Net/Mail.h"
#include "Engine/Net/Sockets.h"
#include "Support/ChildProcess.h"
#include "Support/EngineTest.h"

#include <atomic>

using namespace Engine;
using namespace testing;
using Testing::ChildProcess;

namespace
{
/// Serves one connection and prints its port, then all it is told.
constexpr const char* Peer = R"(
import socket, ssl, sys
mode, pem = sys.argv[1:]
tls = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
tls.load_cert_chain(pem)
listener = socket.create_server(("127.0.0.1", 0))
print(listener.getsockname()[1], flush=True)
peer = listener.accept()[0]
try:
    if mode == "tls":
        peer = tls.wrap_socket(peer, server_side=True)
    peer.sendall(b"220 ready\r\n")
    lines = peer.makefile("rb")
    while line := lines.readline():
        print(line.decode(), end="")
        offer = b"250 STARTTLS" if mode == "mail" and not isinstance(peer, ssl.SSLSocket) else b"250 AUTH PLAIN"
        answers = {b"EHLO": b"250-hello\r\n" + offer, b"STAR": b"220 go", b"AUTH": b"334 ", b"AG1l": b"235 in",
                   b"MAIL": b"250 ok", b"RCPT": b"250 ok", b"DATA": b"354 go", b".\r\n": b"250 taken"}
        if line[:4] in answers:
            peer.sendall(answers[line[:4]] + b"\r\n")
        if line[:4] == b"STAR" and mode == "mail":
            peer = tls.wrap_socket(peer, server_side=True)
            lines = peer.makefile("rb")
        if line[:4] in (b"QUIT", b".\r\n"):
            break
except OSError:
    pass
)";

struct TlsTest : Testing::EngineTest
{
    TlsTest()
    {
        ChildProcess({"openssl", "req", "-x509", "-newkey", "ed25519", "-nodes", "-subj", "/CN=localhost", "-keyout",
                      Certificate, "-out", Certificate})
            .ReadToEnd();
    }

    int StartPeer(const std::string& mode)
    {
        ThePeer.emplace(std::vector<std::string>{"python3", "-c", Peer, mode, Certificate});
        return std::stoi(ThePeer->ReadLine());
    }

    std::string SendMail(const std::string& mode, const std::string& trusted)
    {
        std::optional<std::string> result;
        Mail::Send({"localhost", StartPeer(mode), "me", "secret", trusted},
                   {"a@example.test", "Eve\r\nBcc: b@example.test", "a@example.test", "Feedback", "Grüße\r\n.\r\n"},
                   [&](const std::string& error) { result = error; });
        EXPECT_TRUE(RunUntil([&] { return result.has_value(); }));
        return result.value_or("no result");
    }

    const std::string Certificate = Folder() + "/peer.pem";
    std::optional<ChildProcess> ThePeer;
};
}

TEST_F(TlsTest, MailGoesOutAfterTheUpgradeAndNoTextEscapesItsField)
{
    EXPECT_EQ(SendMail("mail", Certificate), "");
    const std::string told = ThePeer->ReadToEnd();
    EXPECT_LT(told.find("STARTTLS"), told.find("AUTH"));
    EXPECT_THAT(told, HasSubstr("RCPT TO:<a@example.test>"));
    EXPECT_THAT(told, HasSubstr(Encoding::ToBase64("Grüße\r\n.\r\n")));
    EXPECT_THAT(told, Not(HasSubstr("Bcc")));
}

TEST_F(TlsTest, ThePasswordIsKeptFromAMailServerWithoutTlsOrTrust)
{
    for (const char* mode : {"plain", "mail"})
    {
        EXPECT_NE(SendMail(mode, ""), "");
        EXPECT_THAT(ThePeer->ReadToEnd(), Not(HasSubstr("AUTH")));
    }
}

TEST_F(TlsTest, AConnectionNeedsATrustedCertificateForItsHost)
{
    const std::tuple<std::string, std::string, bool> cases[] = {
        {Certificate, "localhost", true}, {Certificate, "127.0.0.1", false}, {"/dev/null", "localhost", false}};
    for (const auto& [trusted, host, isAccepted] : cases)
    {
        setenv("SSL_CERT_FILE", trusted.c_str(), true);
        const int port = StartPeer("tls");
        std::atomic<bool> hasHeard = false;
        std::atomic<bool> isClosed = false;
        NetThread thread;
        TcpConnection::Connect(thread, host, port, {.UseTls = true},
                               {.OnData = [&](std::string_view) { hasHeard = true; },
                                .OnClosed = [&](const std::string&) { isClosed = true; }});
        ASSERT_TRUE(RunUntil([&] { return hasHeard || isClosed; }));
        EXPECT_EQ(hasHeard, isAccepted) << host << " " << trusted;
    }
}
