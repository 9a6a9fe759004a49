#pragma once

#include <functional>
#include <string>

namespace Engine
{
struct MailServer
{
    std::string Host;
    int Port = 587;
    std::string UserName;
    std::string Password;
    /// A file of certificates to trust in place of the system's; empty for those.
    std::string TrustedCertificates;
    float TimeoutSeconds = 30;
};

/// All texts are UTF-8, and may come from a player.
struct MailMessage
{
    std::string FromAddress;
    std::string FromName;
    std::string ToAddress;
    std::string Subject;
    std::string Body;
};

namespace Mail
{
/// Sends over SMTP in the background, and only if the server upgrades to TLS with a certificate that holds.
/// `onDone` runs on the main loop, with an empty text for success. Throws `std::invalid_argument` for a malformed
/// address.
void Send(const MailServer& server, const MailMessage& message, std::function<void(const std::string& error)> onDone);
}
}
