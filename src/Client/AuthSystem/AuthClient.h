#pragma once

#include "Client/AuthSystem/RoundBuffer.h"
#include "Engine/Tasks/Task.h"
#include "MetaNetwork/AuthResponses.h"
#include "Shared/Link/ClientError.h"

namespace Game
{
class AuthStatusWindow;

/// Asks the sign-in service where everything is: game data, meta server, regions and rooms.
class AuthClient : public Engine::Object
{
public:
    /// Milliseconds by key; `NoAnswer` for a server that gave none.
    using PingMap = Engine::OrderedMap<std::string, int64_t>;
    static constexpr int64_t NoAnswer = -1;

    /// Without a window, errors go to the log and the next try follows at once.
    AuthClient(std::vector<std::string> urls, std::string buildNumber, Engine::Ref<AuthStatusWindow> authStatusWindow);

    /// Tries the addresses in a circle from a random one; after each failure the player must press the button.
    Engine::Task<AuthResponse> AuthUntilSuccess();
    /// Asks the address that answered, again after each failure and press.
    Engine::Task<RealtimeConfigResponse> GetRealtimeConfigAsync(std::string languageCode, std::string metaServerIP,
                                                                std::string serverKey, std::string userId);
    /// Empty on any failure, which is not shown.
    Engine::Task<RealtimeRoomsConfigResponse> GetRoomsListAsync();

    /// How long a host takes to answer an HTTP request, with any status.
    static Engine::Task<int64_t> PingAsync(std::string serverIP, int timeoutMilliseconds, bool useHttps = false);
    /// Pings all at once; the result keeps the order of the keys.
    static Engine::Task<PingMap> FillMapWithPingAsync(Engine::OrderedMap<std::string, std::string> serverIPByKey,
                                                      int timeoutMilliseconds, bool useHttps = false);

private:
    /// Fills `answer` if the result is `None`.
    template <class Response>
    Engine::Task<ClientErrorType> SendRequestInternalAsync(std::string url, std::string serverKey, Response& answer);
    Engine::Task<> ShowErrorWindowAsync(ClientErrorType type);
    void ReachLocalRealmWithoutPort();

    RoundBuffer<std::string> _urls;
    std::string _buildVersion;
    Engine::Ref<AuthStatusWindow> _authStatusWindow;
    std::string _connectedToURL;
    std::optional<AuthResponse> _authResponse;
    Engine::DisposableGroup _portMappings;
};
}
