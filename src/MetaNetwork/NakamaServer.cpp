#include "MetaNetwork/NakamaServer.h"

#include "Engine/Base/Records.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Net/Http.h"
#include "MetaNetwork/NakamaSocket.h"
#include "MetaNetwork/RetryPause.h"

namespace Game
{
using namespace Engine;

namespace
{
constexpr float RequestTimeoutSeconds = 15;
constexpr int MostRetries = 4;
constexpr int UnauthorizedStatus = 401;
constexpr int FirstServerErrorStatus = 500;
/// The server's own; a proxy on the way may answer 404 as well, which says nothing about an account.
constexpr int NotFoundCode = 5;

/// Who the player is stands in the middle part of the token.
MetaSession SessionOf(const std::string& token)
{
    const std::vector<std::string> parts = Text::Split(token, '.');
    const bool fitsInAHeader = token.find_first_of("\r\n") == std::string::npos;
    const auto claimsText = parts.size() == 3 && fitsInAHeader ? Encoding::FromBase64(parts[1]) : std::nullopt;
    if (!claimsText)
        throw MetaError("The session token is malformed");
    const Json claims = Json::Parse(*claimsText);
    return {.Token = token, .UserId = claims["uid"].AsText(), .Username = claims["usn"].AsText()};
}

/// A server that is silent until the time-out has cost the player enough of it.
bool MayPassByItself(const HttpResponse& response)
{
    if (response.IsAnswered())
        return response.Status >= FirstServerErrorStatus;
    return response.Failure == HttpFailure::CannotConnect || response.Failure == HttpFailure::Other;
}

MetaError ErrorOf(const HttpResponse& response)
{
    if (!response.IsAnswered())
        return MetaError(response.Error);
    const auto kind = response.Status == UnauthorizedStatus ? MetaError::Kind::TokenRefused : MetaError::Kind::Other;
    try
    {
        const Json answer = Json::Parse(response.Body);
        return MetaError(answer["message"].AsText(), answer["code"] == NotFoundCode ? MetaError::Kind::NotFound : kind);
    }
    catch (const JsonError&)
    {
        return MetaError("The server answered with status " + std::to_string(response.Status), kind);
    }
}
}

NakamaServer::NakamaServer(std::string_view address, std::string serverKey) : _serverKey(std::move(serverKey))
{
    const std::optional<Url> url = Url::Parse(address);
    if (!url)
        throw std::invalid_argument("Expected the meta server's address, got \"" + std::string(address) + "\"");
    _address = {.Scheme = url->Scheme, .Host = url->Host, .Port = url->PortOrDefault()};
}

Task<MetaSession> NakamaServer::AuthenticateDevice(std::string deviceId)
{
    return Authenticate({"device?create=true", MetaLogin::Device(deviceId).Proof});
}

Task<MetaSession> NakamaServer::Authenticate(MetaLogin login)
{
    const Task<Json> request = Request("v2/account/authenticate/" + login.Route,
                                       "Basic " + Encoding::ToBase64(_serverKey + ":"), login.Proof.ToText());
    const Json answer = co_await request;
    co_return SessionOf(answer["token"].AsText());
}

Task<MetaAccount> NakamaServer::ReadAccount(MetaSession session)
{
    const Task<Json> request = Request("v2/account", "Bearer " + session.Token, std::nullopt);
    const Json answer = co_await request;
    const Json& user = answer["user"];
    const auto idOf = [&user](const char* name) { return user[name].IsText() ? user[name].AsText() : ""; };
    co_return {.GoogleId = idOf("google_id"), .GameCenterId = idOf("gamecenter_id"), .FacebookId = idOf("facebook_id")};
}

std::unique_ptr<IMetaSocket> NakamaServer::CreateSocket(int keepAliveSeconds)
{
    return std::make_unique<NakamaSocket>(_address, keepAliveSeconds);
}

Task<std::vector<StoredObject>> NakamaServer::ReadStorage(MetaSession session, std::string collection,
                                                          std::vector<std::string> keys)
{
    Json ids = Json::List();
    for (const std::string& key : keys)
        ids.Add(Json::Object({{"collection", collection}, {"key", key}, {"user_id", session.UserId}}));
    const Task<Json> request =
        Request("v2/storage", "Bearer " + session.Token, Json::Object({{"object_ids", ids}}).ToText());
    const Json answer = co_await request;
    co_return Records::FromJson<std::vector<StoredObject>>(answer["objects"]);
}

Task<Json> NakamaServer::Request(std::string path, std::string authorization, std::optional<std::string> body)
{
    const HttpRequest request{
        .Url = _address.ToString() + path,
        .Body = std::move(body),
        .Headers = {"Authorization: " + authorization, "Content-Type: application/json", "Accept: application/json"},
        .TimeoutSeconds = RequestTimeoutSeconds,
    };
    const double end = Time::RealNow() + RequestTimeoutSeconds;
    HttpResponse response = co_await Http::Fetch(request);
    for (int failureCount = 1; failureCount <= MostRetries; ++failureCount)
    {
        if (!MayPassByItself(response) || Time::RealNow() >= end)
            break;
        co_await RetryPause(failureCount);
        response = co_await Http::Fetch(request);
    }
    if (!response.IsSuccess())
        throw ErrorOf(response);
    Json answer = Json::Parse(response.Body);
    if (!answer.IsObject())
        throw answer.Unexpected("an object");
    co_return answer;
}
}
