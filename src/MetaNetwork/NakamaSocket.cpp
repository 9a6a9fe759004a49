#include "MetaNetwork/NakamaSocket.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Json.h"
#include "Engine/Base/Loop.h"
#include "Engine/Net/WebSocket.h"
#include "Runtime/Log.h"
#include "Shared/Link/CallEnvelope.h"

namespace Game
{
using namespace Engine;

namespace
{
constexpr double ConnectTimeoutSeconds = 30;
constexpr double SendTimeoutSeconds = 10;
/// A server that has answered none of this many keep-alive pings is taken for gone.
constexpr int MissedPingsUntilLost = 5;
/// The code of the notification that comes before a socket is closed for another of the same account.
constexpr int64_t EvictionCode = -7;
}

NakamaSocket::NakamaSocket(Url server, int keepAliveSeconds)
    : _server(std::move(server)), _keepAliveSeconds(keepAliveSeconds)
{
}

NakamaSocket::~NakamaSocket()
{
    if (_socket)
        _socket->Close();
    _thread.Stop();
}

Task<> NakamaSocket::Connect(const MetaSession& session)
{
    Url url = _server;
    url.Path = "/ws";
    url.Query = MakeQuery({{"lang", "en"}, {"status", "false"}, {"token", session.Token}});

    WebSocketOptions options = WebSocketOptions::Client();
    options.PingSeconds = _keepAliveSeconds;
    options.Tcp.ConnectTimeoutSeconds = ConnectTimeoutSeconds;
    options.Tcp.SendTimeoutSeconds = SendTimeoutSeconds;
    options.Tcp.ReceiveTimeoutSeconds = MissedPingsUntilLost * _keepAliveSeconds;

    const auto toMainLoop = [self = Ref(this)](void (NakamaSocket::*handler)(const std::string&),
                                               std::string_view text) {
        Loop::Post([self, handler, text = std::string(text)] {
            if (self)
                (self.Get()->*handler)(text);
        });
    };
    _socket = WebSocket::Connect(
        _thread, url, options,
        {
            .OnOpen = [toMainLoop] { toMainLoop(&NakamaSocket::OnOpen, {}); },
            .OnMessage = [toMainLoop](const auto& message) { toMainLoop(&NakamaSocket::OnEnvelope, message.Payload); },
            .OnClosed = [toMainLoop](const std::string& error) { toMainLoop(&NakamaSocket::OnClosed, error); },
        });
    return _opened.GetTask();
}

Task<std::string> NakamaSocket::Rpc(const std::string& name, const std::string& payload)
{
    const std::string cid = std::to_string(++_lastCid);
    Json envelope = Json::Object({{"cid", cid}});
    envelope.Add("rpc", Json::Object({{"id", name}, {"payload", payload}}));

    const Reply reply;
    const Task<std::string> task = reply.GetTask();
    const std::string message = envelope.ToText();
    if (message.size() > MaxSocketMessageSize)
        reply.SetError(std::make_exception_ptr(MetaError(
            Format("A call may have {0} bytes, and this one has {1}", MaxSocketMessageSize, message.size()))));
    else if (_isConnected && _socket->Send(Opcode::Text, message))
        _awaitedReplies.emplace(cid, reply);
    else
        reply.SetError(
            std::make_exception_ptr(MetaError("The socket is not connected", MetaError::Kind::NotConnected)));
    return task;
}

// Whoever is told anything below may destroy this socket, so what is still needed then is held by value.

void NakamaSocket::OnOpen(const std::string&)
{
    _isConnected = true;
    CompletionSource<>(_opened).SetResult();
}

void NakamaSocket::OnClosed(const std::string& error)
{
    if (!std::exchange(_isConnected, false))
    {
        CompletionSource<>(_opened).SetError(std::make_exception_ptr(MetaError(error)));
        return;
    }
    const Ref self(this);
    for (const auto& [cid, reply] : std::exchange(_awaitedReplies, {}))
        reply.SetError(std::make_exception_ptr(MetaError("The socket was lost", MetaError::Kind::ConnectionLost)));
    if (self)
        _closed.Execute(error);
}

void NakamaSocket::OnEnvelope(const std::string& text)
{
    try
    {
        const Json envelope = Json::Parse(text);
        const Json* notifications = envelope.Find("notifications");
        if (!notifications)
            return Answer(envelope);
        const Ref self(this);
        for (const Json& notification : (*notifications)["notifications"].Items())
            if (self)
                OnNotification(notification);
    }
    catch (const JsonError& error)
    {
        Log::Error(std::string("The meta server sent an envelope that cannot be read: ") + error.what());
    }
}

void NakamaSocket::OnNotification(const Json& notification)
{
    if (notification["code"].IsNull() || notification["code"].AsInteger() != EvictionCode)
        return _notificationReceived.Execute(notification["content"].AsText());
    _socket->Close();
    OnClosed(EvictedReason);
}

void NakamaSocket::Answer(const Json& envelope)
{
    if (!envelope.IsObject())
        throw envelope.Unexpected("an object");
    const Json& cid = envelope["cid"];
    const auto awaited = cid.IsText() ? _awaitedReplies.find(cid.AsText()) : _awaitedReplies.end();
    const Json* error = envelope.Find("error");
    if (awaited == _awaitedReplies.end())
    {
        // The protocol has many more kinds of message, of which the game uses none.
        if (error)
            Log::Error("The meta server reports: " + (*error)["message"].AsText());
        return;
    }

    const Json& body = error ? (*error)["message"] : envelope["rpc"]["payload"];
    if (!error && !envelope["rpc"].IsObject())
        throw envelope["rpc"].Unexpected("the reply to a call");
    std::string bodyText = body.IsNull() ? "" : body.AsText(); // the protocol leaves empty texts out
    const Reply reply = std::move(_awaitedReplies.extract(awaited).mapped());
    if (error)
        reply.SetError(std::make_exception_ptr(MetaError(bodyText)));
    else
        reply.SetResult(std::move(bodyText));
}
}
