/*
 * Fetches the start-up configuration over HTTP. AuthUntilSuccess has to come first: it stores the
 * address that answered and the answer itself, from which the later requests take their host and
 * key. These requests share one routine that turns a reply into either a filled answer or an error
 * type, and masks the server key in the log. The sign-in and the realtime configuration repeat
 * until they succeed, with the error shown between tries, while the room list is tried once. The
 * pings are static and use none of this state.
 */
#include "Client/AuthSystem/AuthClient.h"

#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Engine/Base/Records.h"
#include "Engine/Base/Text.h"
#include "Engine/Device/Device.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Net/Endpoint.h"
#include "Engine/Net/Http.h"
#include "Engine/Net/Url.h"
#include "Runtime/Log.h"

namespace Game
{
using namespace Engine;

namespace
{
constexpr float RequestTimeoutSeconds = 10;

/// The first in this order that an answer contains is its error.
constexpr std::pair<std::string_view, ClientErrorType> CodeWords[] = {
    {"ERR_UPDATE_REQUIRED", ClientErrorType::WrongVersion},
    {"ERR_TECH_WORKS", ClientErrorType::TechWork},
    {"ERR_UNKNOWN", ClientErrorType::Unknown},
    {"ERR_AUTH_REBIND", ClientErrorType::AuthRebindError},
    {"ERR_AUTH_RESTORE", ClientErrorType::AuthRestoreError},
    {"ERR_AUTH_UNSUPPORTED_NETWORK", ClientErrorType::AuthUnsupportedNetwork},
};

/// In each spelling that the key can have in an address or in JSON as we write it.
std::string MaskKey(std::string text, const std::string& key)
{
    if (key.empty())
        return text;
    // The JSON text comes with its quotation marks, which are cut off here. A key a"b is thus
    // masked as a\"b, as a%22b and as it stands.
    const std::string quoted = Json(key).ToText();
    for (const std::string& spelling : {quoted.substr(1, quoted.size() - 2), Encoding::PercentEncode(key), key})
        text = Text::Replace(text, spelling, AuthResponse::KeyMask);
    return text;
}

void OpenUpdatePage()
{
    const Ref<BuildInfoSettings> settings = BuildInfoSettings::LoadInstance();
    if (settings && !settings->AndroidUpdateURL.empty())
        Device::OpenUrl(settings->AndroidUpdateURL);
}
}

AuthClient::AuthClient(std::vector<std::string> urls, std::string buildNumber, Ref<AuthStatusWindow> authStatusWindow)
    : _urls(std::move(urls)), _buildVersion(std::move(buildNumber)), _authStatusWindow(authStatusWindow)
{
}

template <class Response>
Task<ClientErrorType> AuthClient::SendRequestInternalAsync(std::string url, std::string serverKey, Response& answer)
{
    const HttpRequest request{.Url = url, .TimeoutSeconds = RequestTimeoutSeconds};
    const HttpResponse response = co_await Http::Fetch(request);
    if (!response.IsSuccess())
        co_return ClientErrorType::CantAuthToNakamaServer;
    // The raw body is searched before it is parsed, so an error reply need not be JSON. A body
    // with both ERR_UNKNOWN and ERR_UPDATE_REQUIRED gives WrongVersion, as that stands first in
    // the table.
    for (const auto& [word, error] : CodeWords)
        if (response.Body.find(word) != std::string::npos)
            co_return error;

    // Read into a local, so that the caller's answer stays untouched unless the result is None.
    Json body;
    Response read;
    try
    {
        body = Json::Parse(response.Body);
        Records::ReadInto(body, read, {.IgnoreCase = true});
    }
    catch (const JsonError&)
    {
        co_return ClientErrorType::CantAuthToNakamaServer;
    }
    // The sign-in reply is what brings the key, so its caller has none to pass and the one to mask
    // is taken from the reply. Other callers pass the key they already hold.
    if constexpr (std::is_same_v<Response, AuthResponse>)
        serverKey = read.ServerKey;
    // Logged before the validity check, so a reply that is refused can still be seen in the log.
    Log::Info("RequestServer url: " + MaskKey(url + " " + body.ToText(), serverKey));
    if (!read.IsValid())
        co_return ClientErrorType::Unknown;
    answer = std::move(read);
    co_return ClientErrorType::None;
}

Task<AuthResponse> AuthClient::AuthUntilSuccess()
{
    const std::string query = "?" + MakeQuery({{"build", _buildVersion}});
    _urls.SetRandomIndex();
    while (true)
    {
        // Taken anew on each pass, so a failure moves on to the next address instead of repeating
        // the same one.
        const std::string url = _urls.GetNext();
        AuthResponse answer;
        const ClientErrorType error = co_await SendRequestInternalAsync(url + query, "", answer);
        if (error == ClientErrorType::None)
        {
            // Kept without the query, because later requests append a page name and a query of
            // their own.
            _connectedToURL = url;
            _authResponse = answer;
            ReachLocalRealmWithoutPort();
            co_return answer;
        }
        co_await ShowErrorWindowAsync(error);
    }
}

/// The realm list and all pings go to a host's default port, which a realm on this machine has no right to open.
void AuthClient::ReachLocalRealmWithoutPort()
{
    const std::optional<Url> url = Url::Parse(_connectedToURL);
    if (url && url->Port && Dns::IsLoopback(url->Host))
        for (const std::string& host : {url->Host, std::string(Endpoint::Loopback)})
            Http::MapDefaultPort(host, *url->Port).AddTo(_portMappings);
}

Task<RealtimeConfigResponse> AuthClient::GetRealtimeConfigAsync(std::string languageCode, std::string metaServerIP,
                                                                std::string serverKey, std::string userId)
{
    if (_connectedToURL.empty())
        co_await ShowErrorWindowAsync(ClientErrorType::Unknown);
    const std::string query = MakeQuery({{"lang", languageCode},
                                         {"metaServerIP", metaServerIP},
                                         {"serverKey", serverKey},
                                         {"userId", userId},
                                         {"build", _buildVersion}});
    while (true)
    {
        RealtimeConfigResponse answer;
        // Joined without a separator, so the sign-in addresses have to end with a slash.
        const std::string url = _connectedToURL + "getRealtimeConfig.php?" + query;
        // The key is part of the query, so it is passed along for masking in the log.
        const ClientErrorType error = co_await SendRequestInternalAsync(url, serverKey, answer);
        if (error == ClientErrorType::None)
            co_return answer;
        co_await ShowErrorWindowAsync(error);
    }
}

Task<RealtimeRoomsConfigResponse> AuthClient::GetRoomsListAsync()
{
    RealtimeRoomsConfigResponse answer;
    // Without an earlier sign-in, or with a meta server address that cannot be parsed, the list
    // stays empty and no request is sent.
    std::optional<Url> host = _authResponse ? Url::Parse(_authResponse->MetaServerIP) : std::nullopt;
    if (!host)
        co_return answer;
    host->Port.reset();
    const std::string url = host->ToString() + "getRealmList.php?" + MakeQuery({{"build", _buildVersion}});
    // The error type is dropped on purpose: on failure the answer is still the empty one from
    // above.
    co_await SendRequestInternalAsync(url, _authResponse->ServerKey, answer);
    co_return answer;
}

Task<> AuthClient::ShowErrorWindowAsync(ClientErrorType type)
{
    // Only an outdated build gives the window an action, which opens the update page; other errors
    // pass none.
    if (_authStatusWindow)
        return _authStatusWindow->Show(ClientError(type),
                                       type == ClientErrorType::WrongVersion ? OpenUpdatePage : nullptr);
    Log::Error("Error at the sign-in, without a window to tell it: " + EnumText(type));
    return {};
}

Task<int64_t> AuthClient::PingAsync(std::string serverIP, int timeoutMilliseconds, bool useHttps)
{
    // Divided by a float, as whole numbers would turn 500 ms into 0 seconds instead of 0.5.
    const HttpRequest request{.Url = (useHttps ? "https://" : "http://") + serverIP,
                              .TimeoutSeconds = timeoutMilliseconds / 1000.0f};
    const HttpResponse response = co_await Http::Fetch(request);
    // Rounded up: the room list shows a ping of 0 as no signal.
    co_return response.IsAnswered() ? static_cast<int64_t>(std::ceil(response.Seconds * 1000)) : NoAnswer;
}

Task<AuthClient::PingMap> AuthClient::FillMapWithPingAsync(OrderedMap<std::string, std::string> serverIPByKey,
                                                           int timeoutMilliseconds, bool useHttps)
{
    // Every ping is started before the first is awaited, so the whole takes about as long as the
    // slowest: with 40, 90 and 60 ms some 90, not 190. Awaiting them in key order costs no extra
    // time.
    OrderedMap<std::string, Task<int64_t>> running;
    for (const auto& [key, serverIP] : serverIPByKey)
        running.Set(key, PingAsync(serverIP, timeoutMilliseconds, useHttps));

    PingMap pings;
    for (const auto& entry : running)
    {
        const int64_t milliseconds = co_await entry.Value;
        pings.Set(entry.Key, milliseconds);
    }
    co_return pings;
}
}
