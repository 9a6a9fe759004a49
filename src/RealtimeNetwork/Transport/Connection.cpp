/*
 * Runs the link to a room server from the frame loop. Init creates the client and a pump that
 * takes its events each frame, turning them into the connected flag and the data stream; an error
 * or a disconnect ends in Dispose. Web requests go over HTTP beside that link and need only the
 * host given to Init.
 */
#include "RealtimeNetwork/Transport/Connection.h"

#include "Engine/Base/Format.h"
#include "Engine/Net/Http.h"
#include "Engine/Reactive/ClockStreams.h"
#include "RealtimeNetwork/Transport/TidewireClient.h"
#include "Runtime/Log.h"

namespace Game::Realtime
{
void Connection::Init(const std::string& host, std::string wwwHost)
{
    // The old link goes first, so it is gone even if the new address can't be parsed.
    Dispose();
    _wwwHost = std::move(wwwHost);
    const std::optional<Url> address = Url::Parse(host);
    if (!address)
        return Log::Error(Format("Expected the address of a room server, not '{0}'", host));

    _client = std::make_shared<Tidewire::TidewireClient>(
        *address, TcpOptions{.SendTimeoutSeconds = Settings.SendTimeoutSeconds,
                             .ReceiveTimeoutSeconds = Settings.ReceiveTimeoutSeconds});
    _pump = Streams::EveryFrame().Subscribe([this] { Pump(); });
}

void Connection::Dispose()
{
    _pump.Clear();
    _client.reset();
    // Comes last, since a listener may call Init from here, and the client it creates must not be
    // dropped afterwards.
    _isSocketConnected.SetValue(false);
}

void Connection::Pump()
{
    // A listener may end this link, open the next one, or destroy the connection.
    const Ref<Connection> self = this;
    // This copy keeps the client alive while a listener disposes of the link.
    const std::shared_ptr<Tidewire::TidewireClient> client = _client;
    // `self` is tested before any member is touched. Events beyond the limit wait for the next
    // frame, so a flood can't hold up this one.
    for (int count = 0; self && _client == client && count < Settings.MaxMessagesPerTick; ++count)
    {
        const std::optional<Tidewire::Message> event = client->NextEvent();
        if (!event)
            return;
        switch (event->Type)
        {
        case Tidewire::EventType::Connected: _isSocketConnected.SetValue(true); break;
        case Tidewire::EventType::Data: _dataReceived.Execute(event->Data); break;
        case Tidewire::EventType::Error:
            Log::Info(Format("The link to the room server has failed: {0}", event->Data));
            [[fallthrough]];
        case Tidewire::EventType::Disconnected: return Dispose();
        }
    }
}

void Connection::SendData(std::string_view message, Protocol protocol)
{
    // The flag turns true only when Pump takes the Connected event; data sent earlier is dropped
    // without a word.
    if (_client && _isSocketConnected.Value())
        _client->Send(message, protocol);
}

void Connection::SetId(int32_t id)
{
    if (_client)
        _client->SetId(id);
}

void Connection::ConnectToUdp(int port)
{
    if (_client)
        _client->ConnectToUdp(port);
}

void Connection::AddUdpEndpoint(std::string_view text)
{
    if (_client)
        _client->AddUdpEndpoint(text);
}

void Connection::RemoveUdpEndpoint(std::string_view text)
{
    if (_client)
        _client->RemoveUdpEndpoint(text);
}

// Takes its texts by value, as they must outlast the caller's during the wait. After the
// `co_await` no member is used. A refusal by status and a missing answer both give `nullopt`, and
// only the log tells them apart.
Task<std::optional<std::string>> Connection::SendWWWRequest(std::string id, std::string data)
{
    const HttpRequest request{
        .Url = Format("{0}{1}{2}?{3}", _wwwHost, RequestPath, id, MakeQuery({{RequestParameter, data}})),
        .TimeoutSeconds = Settings.RequestTimeoutSeconds};
    HttpResponse response = co_await Http::Fetch(request);
    if (response.IsSuccess())
        co_return std::move(response.Body);
    Log::Info(Format("The room request {0} has failed: {1}", id,
                     response.IsAnswered() ? Format("status {0}", response.Status) : response.Error));
    co_return std::nullopt;
}
}
