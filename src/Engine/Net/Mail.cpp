/*
 * Sends one plain-text mail over SMTP with libcurl. `Compose` builds the whole text up front, and
 * a `MailTransfer` hands it out through `Supply` as libcurl asks for it; `Report` passes on the
 * outcome. Malformed addresses throw while the transfer is built, before anything starts.
 */
#include "Engine/Net/Mail.h"

#include "Engine/Net/Encoding.h"
#include "Engine/Net/Transfer.h"

#include <algorithm>
#include <ctime>

namespace Engine::Mail
{
namespace
{
std::string Bracketed(const std::string& address)
{
    // Refusing all up to the space keeps line breaks out of the head and the SMTP commands. The
    // letter is unsigned because UTF-8 bytes above 0x7F would be negative in a signed `char`, and
    // so refused.
    const auto isUnsafe = [](unsigned char letter) { return letter <= ' ' || letter == '<' || letter == '>'; };
    if (address.find('@') == std::string::npos || std::ranges::any_of(address, isUnsafe))
        throw std::invalid_argument("Expected a mail address, got \"" + address + "\"");
    return "<" + address + ">";
}

/// In the encoded words of RFC 2047, so that no text can add a line of its own to the head.
std::string HeadText(std::string_view text)
{
    // 39 bytes make 52 Base64 digits, and 64 with the frame of the word. Up to 3 bytes more to
    // finish a character make it 68, below the 75 that RFC 2047 allows.
    constexpr size_t BytesPerWord = 39;
    std::string words;
    while (!text.empty())
    {
        size_t size = std::min(BytesPerWord, text.size());
        while (size < text.size() && (text[size] & 0xC0) == 0x80) // a character is never split
            ++size;
        // A line break and a space continue the field; readers drop them between encoded words.
        words += (words.empty() ? "=?UTF-8?B?" : "\r\n =?UTF-8?B?") + Encoding::ToBase64(text.substr(0, size)) + "?=";
        text.remove_prefix(size);
    }
    return words;
}

std::string DateText()
{
    const time_t now = std::time(nullptr);
    tm parts;
    char text[64];
    // Mail needs English day and month names, whatever the locale of the process.
    const locale_t plain = newlocale(LC_TIME_MASK, "C", nullptr);
    strftime_l(text, sizeof text, "%a, %d %b %Y %H:%M:%S +0000", gmtime_r(&now, &parts), plain);
    freelocale(plain);
    return text;
}

std::string Compose(const MailMessage& message)
{
    // 57 bytes make a line of 76 digits, the most MIME allows. As a multiple of 3 it needs padding
    // only on the last line.
    constexpr size_t BytesPerLine = 57;
    std::string text = "Date: " + DateText();
    text += "\r\nFrom: " + HeadText(message.FromName) + " " + Bracketed(message.FromAddress);
    text += "\r\nTo: " + Bracketed(message.ToAddress);
    text += "\r\nSubject: " + HeadText(message.Subject);
    text += "\r\nMIME-Version: 1.0\r\nContent-Type: text/plain; charset=UTF-8";
    text += "\r\nContent-Transfer-Encoding: base64\r\n\r\n";
    for (size_t start = 0; start < message.Body.size(); start += BytesPerLine)
        text += Encoding::ToBase64(message.Body.substr(start, BytesPerLine)) + "\r\n";
    return text;
}

class MailTransfer final : public Transfer
{
public:
    MailTransfer(const MailServer& server, const MailMessage& message, std::function<void(const std::string&)> onDone)
        : Transfer(server.Host, server.Port, "smtp", server.TimeoutSeconds), _text(Compose(message)),
          _onDone(std::move(onDone))
    {
        Set(CURLOPT_URL, ("smtp://" + server.Host + ":" + std::to_string(server.Port)).c_str());
        Set(CURLOPT_USE_SSL, static_cast<long>(CURLUSESSL_ALL));
        Set(CURLOPT_FORBID_REUSE, 1L);
        if (!server.TrustedCertificates.empty())
            Set(CURLOPT_CAINFO, server.TrustedCertificates.c_str());
        if (!server.UserName.empty())
        {
            Set(CURLOPT_USERNAME, server.UserName.c_str());
            Set(CURLOPT_PASSWORD, server.Password.c_str());
        }
        // The server delivers by these two, not by the lines in the text.
        Set(CURLOPT_MAIL_FROM, Bracketed(message.FromAddress).c_str());
        SetList(CURLOPT_MAIL_RCPT, {Bracketed(message.ToAddress)});
        Set(CURLOPT_UPLOAD, 1L);
        Set(CURLOPT_READFUNCTION, &Supply);
        Set(CURLOPT_READDATA, this);
    }

    void Report(CURLcode result) override
    {
        if (_onDone)
            _onDone(result == CURLE_OK ? "" : curl_easy_strerror(result));
    }

private:
    static size_t Supply(char* bytes, size_t, size_t room, MailTransfer* self)
    {
        // At the end of the text this copies 0 bytes, which tells libcurl that the upload is
        // complete.
        const size_t count = self->_text.copy(bytes, room, self->_sent);
        self->_sent += count;
        return count;
    }

    const std::string _text;
    size_t _sent = 0;
    std::function<void(const std::string&)> _onDone;
};
}

void Send(const MailServer& server, const MailMessage& message, std::function<void(const std::string& error)> onDone)
{
    std::make_shared<MailTransfer>(server, message, std::move(onDone))->Start();
}
}
