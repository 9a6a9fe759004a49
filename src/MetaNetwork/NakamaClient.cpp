#include "MetaNetwork/NakamaClient.h"

#include "Runtime/Log.h"
#include "Shared/Link/CallEnvelope.h"

namespace Game
{
using namespace Engine;

DESCRIBE(MetaLinkSettings, FIELD(SocketPingDelaySec), FIELD(SocketRetriesCooldownMs), FIELD(SocketRetriesCount));

namespace
{
constexpr const char* OtherAccountError = "This device now signs in to another account";
}

NakamaClient::NakamaClient(const MetaLinkSettings& settings, std::string deviceId, std::unique_ptr<IMetaServer> server)
    : _settings(settings), _deviceId(std::move(deviceId)), _server(std::move(server)), _calls(settings)
{
    std::ignore = _calls.ErrorOccured().Subscribe([this](const ClientError& error) {
        // The server cannot save, and the player decides when to try again.
        const Ref self(this);
        if (error.Type == ClientErrorType::NakamaStorageError)
            CloseSocket();
        if (self)
            _errorOccured.Execute(error);
    });
}

NakamaClient::~NakamaClient()
{
    Dispose();
}

void NakamaClient::Dispose()
{
    const Ref self(this);
    _tasks.Dispose();
    _calls.Dispose();
    if (!self)
        return;
    _session.reset();
    const auto connecting = std::exchange(_connecting, std::nullopt);
    CloseSocket();
    if (connecting)
        connecting->SetResult(std::nullopt);
}

bool NakamaClient::IsReady() const
{
    return _session && _socket && _socket->IsConnected();
}

void NakamaClient::Raise(ClientErrorType type, std::string detail)
{
    _errorOccured.Execute(ClientError(type, std::move(detail)));
}

Task<std::optional<MetaSession>> NakamaClient::TryAuthenticateAndWaitUntilSocketIsReady()
{
    if (_tasks.IsDisposed())
        return Task<std::optional<MetaSession>>::FromResult(std::nullopt);
    if (_connecting)
        return _connecting->GetTask();
    const SessionSource done = _connecting.emplace();
    Connect(done).AddTo(_tasks);
    return done.GetTask();
}

Task<> NakamaClient::Connect(SessionSource done)
{
    const Ref self(this);
    std::optional<MetaSession> session = co_await Authenticate();
    if (session)
    {
        const bool isOpen = co_await OpenSocket(*session);
        if (!isOpen)
            session.reset();
        _session = session;
        _connectedAndReady.Execute(isOpen);
    }
    if (self)
        _connecting.reset();
    if (self && IsReady())
        _calls.Open(*_socket);
    done.SetResult(session);
}

Task<std::optional<MetaSession>> NakamaClient::Authenticate()
{
    try
    {
        const MetaSession session = co_await _server->AuthenticateDevice(_deviceId);
        if (_userId.empty())
            _userId = session.UserId;
        if (session.UserId == _userId)
            co_return session;
        _errorOccured.Execute({ClientErrorCategory::Warning, ClientErrorType::ExpiredContent, OtherAccountError});
    }
    catch (const std::exception& error)
    {
        Log::Error(std::string("Unable to get session ready.\n") + error.what());
        if (Mentions(error, "User account banned"))
            Raise(ClientErrorType::AccountBan);
        else if (Mentions(error, CannotSaveError))
            Raise(ClientErrorType::NakamaStorageError, error.what());
        else
            Raise(ClientErrorType::CantAuthToNakamaServer, error.what());
    }
    co_return std::nullopt;
}

Task<bool> NakamaClient::OpenSocket(MetaSession session)
{
    _calls.Close();
    _socket = _server->CreateSocket(_settings.SocketPingDelaySec);
    // Both end with the socket, which ends with this client.
    std::ignore = _socket->Closed().Subscribe([this](const std::string& reason) { OnSocketClosed(reason); });
    std::ignore = _socket->NotificationReceived().Subscribe(
        [this](const std::string& text) { _notificationReceived.Execute(text); });
    const Task<> connect = _socket->Connect(session);
    _isSocketConnected.SetValue(false);
    try
    {
        co_await connect;
    }
    catch (const std::exception& error)
    {
        Log::Error(std::string("[NakamaClient] Unable to get socket ready. ") + error.what());
        Raise(ClientErrorType::NakamaSocketError);
        co_return false;
    }
    _isSocketConnected.SetValue(true);
    co_return true;
}

void NakamaClient::CloseSocket()
{
    _calls.Close();
    _socket.reset();
    _isSocketConnected.SetValue(false);
}

void NakamaClient::OnSocketClosed(const std::string& reason)
{
    const Ref self(this);
    _isSocketConnected.SetValue(false);
    if (!self || _tasks.IsDisposed())
        return;
    if (reason == IMetaSocket::EvictedReason)
        Raise(ClientErrorType::DoubleLoginError);
    else
        Raise(ClientErrorType::NakamaSocketError, reason);
}

Task<std::optional<std::string>> NakamaClient::RpcText(std::string api, std::string parametersJson)
{
    return _calls.Add(_userId, std::move(api), std::move(parametersJson));
}

void NakamaClient::InjectRpcIdProvider(std::function<int32_t()> currentRpcId)
{
    _calls.InjectRpcIdProvider(_userId, std::move(currentRpcId));
}

Task<std::optional<std::vector<StoredObject>>> NakamaClient::GetCollectionData(std::string collection,
                                                                               std::vector<std::string> keys)
{
    try
    {
        const auto read = ReadStorage(std::move(collection), std::move(keys));
        co_return co_await read;
    }
    catch (const std::exception&)
    {
        if (!_tasks.IsDisposed())
            Raise(ClientErrorType::NakamaStorageError);
    }
    co_return std::nullopt;
}

/// A socket outlasts the token that opened it; a read does not, and signs in again for a new one.
Task<std::vector<StoredObject>> NakamaClient::ReadStorage(std::string collection, std::vector<std::string> keys)
{
    try
    {
        co_return co_await _server->ReadStorage(_session.value(), collection, keys);
    }
    catch (const MetaError& error)
    {
        if (error.Cause != MetaError::Kind::TokenRefused)
            throw;
    }
    const MetaSession renewed = co_await _server->AuthenticateDevice(_deviceId);
    if (renewed.UserId != _userId)
        throw MetaError(OtherAccountError);
    if (_session)
        _session = renewed;
    co_return co_await _server->ReadStorage(renewed, collection, keys);
}
}
