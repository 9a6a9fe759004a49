#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Tasks/Task.h"
#include "RealtimeNetwork/Protocol/RoomRequests.h"

namespace Game::Tidewire
{
class TidewireClient;
}

namespace Game::Realtime
{
/// All in real time.
struct ConnectionSettings
{
    float SendTimeoutSeconds = 10;
    /// A room server that says nothing for that long counts as lost.
    float ReceiveTimeoutSeconds = 10;
    float RequestTimeoutSeconds = 10;
    /// The rest waits for the next frame.
    int MaxMessagesPerTick = 1000;
};

/// The main loop's end of the link to a room server. It is pumped in every frame, also while game time stands still.
class Connection : public Object
{
public:
    ConnectionSettings Settings;

    /// Ends the link before it and opens one. Both are addresses like "http://127.0.0.1:8033".
    void Init(const std::string& host, std::string wwwHost);
    /// What has arrived but was not pumped is never delivered.
    void Dispose();

    const ReadOnlyProperty<bool>& IsSocketConnected() const { return _isSocketConnected; }
    /// True from `Init` until the link has failed, ended or been disposed.
    bool IsOpenOrOpening() const { return _client != nullptr; }
    /// The bytes are valid during the call.
    Observable<std::string_view> OnNewDataReceived() const { return _dataReceived; }

    // Without a link these do nothing.
    void SendData(std::string_view message, Protocol protocol = Protocol::Tcp);
    void SetId(int32_t id);
    void ConnectToUdp(int port);
    void AddUdpEndpoint(std::string_view text);
    void RemoveUdpEndpoint(std::string_view text);

    /// The answer's text; none if the request fails or times out.
    Task<std::optional<std::string>> SendWWWRequest(std::string id, std::string data);

    template <class Request>
    Task<std::optional<std::string>> SendWWWRequest(const Request& request)
    {
        return SendWWWRequest(Request::Desc.Name, Records::ToText(request));
    }

    /// Sends a request and reads the answer; none if it fails, times out or cannot be read.
    template <class Request>
    Task<std::optional<typename Request::Response>> Ask(Request request)
    {
        const std::optional<std::string> answer = co_await SendWWWRequest(request);
        co_return answer ? TryFromJson<typename Request::Response>(*answer) : std::nullopt;
    }

private:
    void Pump();

    std::shared_ptr<Tidewire::TidewireClient> _client;
    std::string _wwwHost;
    DisposableSlot _pump;
    ReactiveProperty<bool> _isSocketConnected;
    ReactiveCommand<std::string_view> _dataReceived;
};
}
