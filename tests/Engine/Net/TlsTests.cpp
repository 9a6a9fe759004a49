/*
 * Checks that mail and TCP connections insist on TLS with a certificate they can verify. A TlsPeer
 * plays the server in a mode chosen by name and keeps what it was told, so the tests can look at
 * what really went over the line.
 */
#include "Engine/Net/Encoding.h"
#include "Engine/Net/Mail.h"
#include "Engine/Net/Sockets.h"
#include "Support/EngineTest.h"
#include "Support/TlsPeer.h"

#include <atomic>

using namespace Engine;
using namespace testing;

namespace
{
struct TlsTest : Testing::EngineTest
{
    std::string SendMail(const std::string& mode, const std::string& trusted)
    {
        std::optional<std::string> result;
        // The line breaks try to add a Bcc header through the second field and to end the message
        // early with a lone dot, which closes the data in SMTP.
        Mail::Send({"localhost", Peer.Start(mode), "me", "secret", trusted},
                   {"a@example.test", "Eve\r\nBcc: b@example.test", "a@example.test", "Feedback", "Grüße\r\n.\r\n"},
                   [&](const std::string& error) { result = error; });
        EXPECT_TRUE(RunUntil([&] { return result.has_value(); }));
        // An empty string means success, so a missing result needs a text of its own.
        return result.value_or("no result");
    }

    Testing::TlsPeer Peer{Folder()};
};
}

TEST_F(TlsTest, MailGoesOutAfterTheUpgradeAndNoTextEscapesItsField)
{
    EXPECT_EQ(SendMail("mail", Peer.Certificate), "");
    const std::string told = Peer.Told();
    // The login may come only after the upgrade to TLS.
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
        // An error alone is not enough: the login must not even have begun.
        EXPECT_THAT(Peer.Told(), Not(HasSubstr("AUTH")));
    }
}

TEST_F(TlsTest, AConnectionNeedsATrustedCertificateForItsHost)
{
    const std::tuple<std::string, std::string, bool> cases[] = {{Peer.Certificate, "localhost", true},
                                                                {Peer.Certificate, "127.0.0.1", false},
                                                                {"/dev/null", "localhost", false}};
    for (const auto& [trusted, host, isAccepted] : cases)
    {
        // Set before the thread and the connection are made, so that each case sees its own
        // certificate file.
        setenv("SSL_CERT_FILE", trusted.c_str(), true);
        const int port = Peer.Start("tls");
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
