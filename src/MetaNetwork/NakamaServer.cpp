#include "MetaNetwork/NakamaServer.h"

#include "Engine/Base/Records.h"
#include "Engine/Base/Text.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Net/Http.h"
#include "MetaNetwork/NakamaSocket.h"

namespace Game
{
using namespace Engine;

namespace
{
constexpr float RequestTimeoutSeconds = 15;
constexpr int UnauthorizedStatus = 401;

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

std::string MessageOf(const HttpResponse& response)
{
    if (!response.IsAnswered())
        return response.Error;
    try
    {
        return Json::Parse(response.Body)["message"].AsText();
    }
    catch (const JsonError&)
    {
        return "The server answered with status " + std::to_string(response.Status);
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
    const Task<Json> request =
        Post("v2/account/authenticate/device?create=true", "Basic " + Encoding::ToBase64(_serverKey + ":"),
             Json::Object({{"id", deviceId}}).ToText());
    const Json answer = co_await request;
    co_return SessionOf(answer["token"].AsText());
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
        Post("v2/storage", "Bearer " + session.Token, Json::Object({{"object_ids", ids}}).ToText());
    const Json answer = co_await request;
    co_return Records::FromJson<std::vector<StoredObject>>(answer["objects"]);
}

Task<Json> NakamaServer::Post(std::string path, std::string authorization, std::string body)
{
    const HttpRequest request{
        .Url = _address.ToString() + path,
        .Body = std::move(body),
        .Headers = {"Authorization: " + authorization, "Content-Type: application/json", "Accept: application/json"},
        .TimeoutSeconds = RequestTimeoutSeconds,
    };
    const HttpResponse response = co_await Http::Fetch(request);
    if (!response.IsSuccess())
        throw MetaError(MessageOf(response),
                        response.Status == UnauthorizedStatus ? MetaError::Kind::TokenRefused : MetaError::Kind::Other);
    Json answer = Json::Parse(response.Body);
    if (!answer.IsObject())
        throw answer.Unexpected("an object");
    co_return answer;
}
}
