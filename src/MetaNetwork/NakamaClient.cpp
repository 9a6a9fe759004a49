#include "MetaNetwork/NakamaClient.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Json.h"
#include "Engine/Base/Time.h"
#include "Engine/Tasks/Waits.h"
#include "MetaNetwork/KeptCalls.h"
#include "Runtime/Log.h"
#include "Shared/Link/CallEnvelope.h"

namespace Game
{
using namespace Engine;

DESCRIBE(MetaLinkSettings, FIELD(SocketPingDelaySec), FIELD(SocketRetriesCooldownMs), FIELD(SocketRetriesCount));

namespace
{
/// Seconds of game time.
constexpr float ResendDelaySeconds = 1;
/// A call that has met nothing but errors since its first sending was lost is then given up.
constexpr int MostSendings = 20;
/// So often a call of `KeptCalls` fails before it lets others pass,
constexpr int MostFailuresInARow = 6;
/// is then sent once in so many seconds of real time,
constexpr double RestSeconds = 30;
/// with a shorter wait for the reply, as it holds up the others and a late one counts too,
constexpr int RepeatPatienceMs = 2000;
/// so many seconds after any other such call has failed,
constexpr double SecondsForOthers = 5;
/// and is given up at last, so that no call that the server can never answer blocks its kind for ever.
constexpr int MostFailures = 100;
constexpr const char* OtherAccountError = "This device now signs in to another account";

bool Mentions(const std::exception& error, std::string_view words)
{
    return std::string_view(error.what()).find(words) != std::string_view::npos;
}

ClientError ErrorOf(ClientErrorType type, std::string detail = {})
{
    return {ClientErrorCategory::Error, type, std::move(detail)};
}

/// The clock stands at the start of the frame, so counting from now would charge a call with all that a long frame did
/// before it left.
Task<> TimeOut(int milliseconds)
{
    co_await NextFrame();
    co_await RealDelay(milliseconds / 1000.0f);
}

/// What is left for the caller to read once the diff has been applied.
std::string WithoutDiff(const std::string& reply)
{
    try
    {
        Json rest = Json::Parse(reply);
        rest.Set("diff", {});
        return rest.ToText();
    }
    catch (const JsonError&)
    {
        return reply;
    }
}

ClientError ReportFailedCall(const std::string& api, const std::string& message)
{
    Log::Error(Format("NakamaClient can't send api:{0} \n{1}", api, message));
    return ErrorOf(ClientErrorType::NakamaRpcError, message);
}
}

/// One failure is enough for the call of an earlier game, as this one is still loading.
bool NakamaClient::Request::LetsOthersPass() const
{
    return IsResumed || FailureCount >= MostFailuresInARow;
}

NakamaClient::NakamaClient(const MetaLinkSettings& settings, std::string deviceId, std::unique_ptr<IMetaServer> server)
    : _settings(settings), _deviceId(std::move(deviceId)), _server(std::move(server))
{
}

NakamaClient::~NakamaClient()
{
    Dispose();
}

void NakamaClient::Dispose()
{
    _tasks.Dispose();
    _socket.reset();
    _session.reset();
    _overdue.clear();
    const auto connecting = std::exchange(_connecting, std::nullopt);
    const auto requests = std::exchange(_requestsQueue, {});
    _isSocketConnected.SetValue(false);
    if (connecting)
        connecting->SetResult(std::nullopt);
    for (const auto& request : requests)
        request->Done.SetResult(std::nullopt);
}

bool NakamaClient::IsReady() const
{
    return _session && _socket && _socket->IsConnected();
}

void NakamaClient::Raise(ClientErrorType type, std::string detail)
{
    _errorOccured.Execute(ErrorOf(type, std::move(detail)));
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
    if (self && session)
        StartQueue();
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
    // The call in flight on the old socket hears of its end, and waits for the new one.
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
    _requestsQueue.insert(_requestsQueue.begin(), _overdue.begin(), _overdue.end());
    _overdue.clear();
    for (const auto& request : _requestsQueue)
        request->RestsUntil = 0;
    _isSocketConnected.SetValue(true);
    co_return true;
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
    if (_tasks.IsDisposed())
        return Task<std::optional<std::string>>::FromResult(std::nullopt);
    const auto request = std::make_shared<Request>(Request{std::move(api), std::move(parametersJson)});
    if (KeptCalls::Includes(request->Api))
    {
        request->IsKept = true;
        KeptCalls::Addition added = KeptCalls::Add(_userId, request->Api, request->Data);
        request->SentRpcId = added.RpcId;
        request->Storing = std::move(added.Storing);
    }
    _requestsQueue.push_back(request);
    StartQueue();
    return request->Done.GetTask();
}

void NakamaClient::InjectRpcIdProvider(std::function<int32_t()> currentRpcId)
{
    if (!std::exchange(_rpcIdProvider, std::move(currentRpcId)))
        ResumeKeptCalls();
}

void NakamaClient::ResumeKeptCalls()
{
    for (KeptCall& call : KeptCalls::Of(_userId))
    {
        const auto isQueued = [&call](const auto& request) { return request->SentRpcId == call.RpcId; };
        if (std::ranges::any_of(_requestsQueue, isQueued))
            continue;
        const auto request = std::make_shared<Request>(Request{.Api = std::move(call.Api),
                                                               .Data = std::move(call.Data),
                                                               .SentRpcId = call.RpcId,
                                                               .IsKept = true,
                                                               .FailureCount = call.FailureCount,
                                                               .IsResumed = true});
        _requestsQueue.push_back(request);
        if (KeptCalls::Pays(request->Api))
            _resumedPay.push_back(
                {request->Api, KeptCalls::ThingOf(request->Api, request->Data), request->Done.GetTask()});
    }
    if (!_requestsQueue.empty())
        StartQueue();
}

void NakamaClient::StartQueue()
{
    if (!std::exchange(_isQueueRunning, true))
        RunQueue().AddTo(_tasks);
}

Task<> NakamaClient::RunQueue()
{
    const Ref self(this);
    while (!_requestsQueue.empty())
    {
        const std::shared_ptr<Request> request = IsReady() ? NextRequest() : nullptr;
        if (!request || !request->Storing.IsDone())
        {
            co_await NextFrame();
            continue;
        }
        Attempt attempt = co_await Send(request);
        if (attempt.MustResend)
        {
            if (attempt.Error)
                FailForCaller(request, *attempt.Error);
            if (!self)
                co_return;
            if (request->RestsUntil <= Time::RealNow())
                co_await Delay(ResendDelaySeconds);
        }
        else if (attempt.MustReconnect)
            PauseUntilReconnected(*attempt.Error);
        else
        {
            // The server takes calls in order, so it has dealt with the earlier ones too.
            if (attempt.Reply)
                _overdue.clear();
            Finish(request, std::move(attempt));
        }
        if (!self)
            co_return;
    }
    _isQueueRunning = false;
}

/// The oldest that may leave now.
std::shared_ptr<NakamaClient::Request> NakamaClient::NextRequest() const
{
    const auto mayLeave = [this, now = Time::RealNow()](const std::shared_ptr<Request>& request) {
        return request->RestsUntil <= now && !(request->IsKept && IsHeldUp(request));
    };
    const auto next = std::ranges::find_if(_requestsQueue, mayLeave);
    return next == _requestsQueue.end() ? nullptr : *next;
}

bool NakamaClient::IsHeldUp(const std::shared_ptr<Request>& request) const
{
    return std::any_of(_requestsQueue.begin(), std::ranges::find(_requestsQueue, request),
                       [&](const auto& earlier) { return KeptCalls::MustFollow(request->Api, earlier->Api); });
}

/// The calls keep their order and wait, so that nothing is lost while the player puts the fault right.
void NakamaClient::PauseUntilReconnected(const ClientError& error)
{
    const Ref self(this);
    _socket.reset();
    _isSocketConnected.SetValue(false);
    if (self)
        _errorOccured.Execute(error);
}

/// The call stays in its place, so that no later one is answered before it.
void NakamaClient::FailForCaller(const std::shared_ptr<Request>& request, const ClientError& error)
{
    _errorOccured.Execute(error);
    request->Done.SetResult(std::nullopt);
}

void NakamaClient::Finish(const std::shared_ptr<Request>& request, Attempt attempt)
{
    // A kept call may be answered twice, once late.
    if (std::erase(_requestsQueue, request) == 0)
        return;
    if (request->IsKept)
        KeptCalls::Remove(*request->SentRpcId);
    if (attempt.Error)
        _errorOccured.Execute(*attempt.Error);

    // The reply is applied in here, so the next call's id already counts this one.
    const bool isAwaited = !request->Done.IsDone();
    // Others may have passed one that has rested, and what they brought is newer.
    const bool isOvertaken = request->FailureCount >= MostFailuresInARow;
    if (attempt.Reply && (!isAwaited || request->IsResumed || isOvertaken))
        _lateReplyReceived.Execute(*attempt.Reply);
    if (attempt.Reply && isOvertaken)
        attempt.Reply = WithoutDiff(*attempt.Reply);
    if (isAwaited)
        request->Done.SetResult(std::move(attempt.Reply));
}

Task<NakamaClient::Attempt> NakamaClient::Send(std::shared_ptr<Request> request)
{
    // One that is not kept does not wait for an answer that may be long in coming.
    if (IsHeldUp(request))
        co_return Attempt{.Error = ErrorOf(ClientErrorType::NakamaRpcTimeoutError,
                                           Format("{0} waits for an earlier call", request->Api))};
    const int64_t currentRpcId = _rpcIdProvider ? _rpcIdProvider() : 0;
    const CallEnvelope envelope{request->SentRpcId.value_or(static_cast<int32_t>(currentRpcId + 1)), request->Data};
    const Task<std::string> reply = _socket->Rpc(request->Api, Records::ToText(envelope));
    const int patience = request->LetsOthersPass() ? std::min(_settings.SocketRetriesCooldownMs, RepeatPatienceMs)
                                                   : _settings.SocketRetriesCooldownMs;
    co_await FirstOf(WhenEnded(reply), TimeOut(patience));

    if (!reply.IsDone())
    {
        request->SentRpcId = envelope.RpcId;
        PassOnLateReply(request, reply).AddTo(_tasks);
        const std::string detail = Format("The operation has timed out {0}", patience);
        const ClientError error = ErrorOf(ClientErrorType::NakamaRpcTimeoutError, detail);
        if (request->IsKept)
        {
            const Attempt attempt = TryKeptAgain(request, error);
            if (attempt.MustResend)
                _errorOccured.Execute(error);
            co_return attempt;
        }
        KeepForNextSocket(request);
        co_return Attempt{.Error = error};
    }
    if (reply.IsCancelled())
        co_return JudgeFailure(request, envelope.RpcId, MetaError("", MetaError::Kind::ConnectionLost));
    try
    {
        if (request->IsKept && !KeptCalls::RefusalIn(reply.Result()))
            co_return TryKeptAgain(request, ErrorOf(ClientErrorType::NakamaRpcParseError, reply.Result()));
        co_return Attempt{.Reply = reply.Result()};
    }
    catch (const MetaError& error)
    {
        co_return JudgeFailure(request, envelope.RpcId, error);
    }
}

NakamaClient::Attempt NakamaClient::TryKeptAgain(const std::shared_ptr<Request>& request, const ClientError& error)
{
    if (++request->FailureCount >= MostFailures)
    {
        ReportFailedCall(request->Api, Format("It has failed {0} times. {1}", MostFailures, error.DetailedMessage));
        return {.Error = error};
    }
    if (request->LetsOthersPass())
    {
        const double now = Time::RealNow();
        for (const auto& other : _requestsQueue)
            if (other->LetsOthersPass())
                other->RestsUntil = std::max(other->RestsUntil, now + SecondsForOthers);
        request->RestsUntil = now + RestSeconds;
        // The next game then tries it once, and is not held up either.
        KeptCalls::SetFailureCount(*request->SentRpcId, request->FailureCount);
    }
    return {.MustResend = true};
}

/// The server may have acted on a call that has failed for its caller.
void NakamaClient::KeepForNextSocket(const std::shared_ptr<Request>& request)
{
    _overdue.push_back(request);
    if (std::ssize(_overdue) > MostOverdueCalls)
        _overdue.pop_front();
}

NakamaClient::Attempt NakamaClient::JudgeFailure(const std::shared_ptr<Request>& request, int32_t rpcId,
                                                 const MetaError& error)
{
    if (error.Cause == MetaError::Kind::NotConnected)
        return {.MustResend = true};
    if (Mentions(error, CannotSaveError))
        return {.Error = ErrorOf(ClientErrorType::NakamaStorageError, error.what()), .MustReconnect = true};
    // An error in answer to a repeat does not tell whether the first sending was acted on.
    const bool isLost = error.Cause == MetaError::Kind::ConnectionLost;
    if (request->IsKept)
        return isLost ? Attempt{.MustResend = true}
                      : TryKeptAgain(request, ErrorOf(ClientErrorType::NakamaRpcError, error.what()));
    if (isLost || request->SentRpcId)
    {
        request->SentRpcId = rpcId;
        ++request->LostCount;
        if (request->Done.IsDone())
            return {.MustResend = isLost || request->LostCount < MostSendings};
        if (request->LostCount < _settings.SocketRetriesCount)
            return {.MustResend = true};
        const std::string message = Format("The operation has timed out after {0} failed attempts", request->LostCount);
        return {.Error = ReportFailedCall(request->Api, message), .MustResend = true};
    }
    if (Mentions(error, "Cannot connect to destination host"))
        return {.Error = ErrorOf(ClientErrorType::NoInternet)};
    return {.Error = ReportFailedCall(request->Api, error.what())};
}

Task<> NakamaClient::PassOnLateReply(std::shared_ptr<Request> request, Task<std::string> reply)
{
    try
    {
        const std::string text = co_await reply;
        if (request->IsKept)
        {
            if (KeptCalls::RefusalIn(text))
                Finish(request, {.Reply = text});
            co_return;
        }
        if (const auto answered = std::ranges::find(_overdue, request); answered != _overdue.end())
            _overdue.erase(_overdue.begin(), answered + 1);
        _lateReplyReceived.Execute(text);
    }
    catch (const MetaError& error)
    {
        // It has been reported as failed already, and stays overdue.
        Log::Info("[NakamaClient] No late reply to " + request->Api + ". " + error.what());
    }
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
