#pragma once

#include "Engine/Net/NetThread.h"
#include "Engine/Net/Url.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Tasks/CompletionSource.h"
#include "MetaNetwork/IMetaServer.h"

#include <map>

namespace Engine
{
class Json;
class WebSocket;
}

namespace Game
{
/// The socket of a Nakama server: JSON envelopes, in which a reply carries the "cid" of its request.
class NakamaSocket final : public IMetaSocket, public Engine::Object
{
public:
    NakamaSocket(Engine::Url server, int keepAliveSeconds);
    ~NakamaSocket() override;

    Engine::Task<> Connect(const MetaSession& session) override;
    bool IsConnected() const override { return _isConnected; }
    Engine::Task<std::string> Rpc(const std::string& name, const std::string& payload) override;

    Engine::Observable<std::string> Closed() const override { return _closed; }
    Engine::Observable<std::string> NotificationReceived() const override { return _notificationReceived; }

private:
    using Reply = Engine::CompletionSource<std::string>;

    void OnOpen(const std::string&);
    void OnClosed(const std::string& error);
    void OnEnvelope(const std::string& text);
    void OnNotification(const Engine::Json& notification);
    void Answer(const Engine::Json& envelope);

    Engine::Url _server;
    int _keepAliveSeconds;
    bool _isConnected = false;
    Engine::CompletionSource<> _opened;
    int64_t _lastCid = 0;
    std::map<std::string, Reply> _awaitedReplies;
    Engine::ReactiveCommand<std::string> _closed;
    Engine::ReactiveCommand<std::string> _notificationReceived;
    Engine::NetThread _thread;
    std::shared_ptr<Engine::WebSocket> _socket;
};
}
