#include "MetaNetwork/CallQueue.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"
#include "Engine/Tasks/Waits.h"
#include "MetaNetwork/KeptCalls.h"
#include "Runtime/Log.h"
#include "Shared/Link/CallEnvelope.h"

namespace Game
{
using namespace Engine;

namespace
{
/// How long the others wait for the answer to a call, in real seconds. More than one on a good link takes, and less
/// than a player notices.
constexpr float SecondsOfPatience = 0.3f;
/// How long a call waits before it leaves again, in game time.
constexpr float SecondsToResend = 1;
/// A call that has met nothing but errors since its first sending was lost is then given up.
constexpr int MostSendings = 20;
/// So often a kept call leaves again soon,
constexpr int MostFailuresInARow = 6;
/// then once in so many seconds of real time,
constexpr double SecondsToRest = 30;
/// and is given up at last, so that no call that the server can never answer blocks its kind for ever.
constexpr int MostFailures = 100;
/// No call has the id of one of so many before it.
constexpr size_t MostRecentIds = 4 * MostOverdueCalls;

/// The clock stands at the start of the frame, so counting from now would charge a call with all that a long frame did
/// before it left.
Task<> Patience()
{
    co_await NextFrame();
    co_await RealDelay(SecondsOfPatience);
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
}

bool CallQueue::Request::IsKept() const
{
    return KeptCalls::Includes(Api);
}

bool CallQueue::Request::IsDue() const
{
    return Is == State::Waiting || (Is == State::Resting && RestsUntil <= Time::RealNow());
}

void CallQueue::Dispose()
{
    _tasks.Dispose();
    _socket = nullptr;
    for (const RequestPtr& request : std::exchange(_requests, {}))
        request->Done.SetResult(std::nullopt);
}

void CallQueue::Open(IMetaSocket& socket)
{
    _socket = &socket;
    // The server takes calls in order, so it has dealt with those that came before one that it has answered.
    for (const RequestPtr& request : std::deque(_requests))
        if (request->Is == State::Overdue && IsOvertaken(*request))
            End(request);
        else
            request->Is = State::Waiting;
    Start();
}

Task<std::optional<std::string>> CallQueue::Add(const std::string& userId, std::string api, std::string data)
{
    if (_tasks.IsDisposed())
        return Task<std::optional<std::string>>::FromResult(std::nullopt);
    const auto request = std::make_shared<Request>(Request{.Api = std::move(api), .Data = std::move(data)});
    if (request->IsKept())
    {
        KeptCalls::Addition added = KeptCalls::Add(userId, request->Api, request->Data);
        request->RpcId = added.RpcId;
        request->Storing = std::move(added.Storing);
    }
    _requests.push_back(request);
    Start();
    return request->Done.GetTask();
}

void CallQueue::InjectRpcIdProvider(const std::string& userId, std::function<int32_t()> currentRpcId)
{
    if (!std::exchange(_rpcIdProvider, std::move(currentRpcId)))
        Resume(userId);
}

void CallQueue::Resume(const std::string& userId)
{
    for (KeptCall& call : KeptCalls::Of(userId))
    {
        const auto isQueued = [&call](const RequestPtr& request) { return request->RpcId == call.RpcId; };
        if (std::ranges::any_of(_requests, isQueued))
            continue;
        const auto request = std::make_shared<Request>(Request{.Api = std::move(call.Api),
                                                               .Data = std::move(call.Data),
                                                               .RpcId = call.RpcId,
                                                               .Number = -1,
                                                               .FailureCount = call.FailureCount});
        _requests.push_back(request);
        if (KeptCalls::Pays(request->Api))
            _resumedPay.push_back(
                {request->Api, KeptCalls::ThingOf(request->Api, request->Data), request->Done.GetTask()});
    }
    Start();
}

bool CallQueue::HasCallsUnderWay() const
{
    return std::ranges::any_of(_requests, [this](const RequestPtr& request) {
        switch (request->Is)
        {
        case State::Waiting: return !request->IsKept() || !BlockerOf(*request);
        case State::Sent:
        case State::Silent: return true;
        case State::Resting: return false;
        case State::Overdue: return !IsOvertaken(*request);
        case State::Over: return false;
        }
        return false;
    });
}

void CallQueue::Start()
{
    if (!std::exchange(_isRunning, true))
        Run().AddTo(_tasks);
}

Task<> CallQueue::Run()
{
    const Ref self(this);
    while (!_requests.empty())
    {
        FailStuck();
        if (!self)
            co_return;
        const RequestPtr request = Next();
        if (!request)
        {
            co_await NextFrame();
            continue;
        }
        const Task<std::string> reply = Send(*request);
        const bool isUsuallySilent = request->IsKept() && request->FailureCount > 0;
        if (!isUsuallySilent)
            co_await FirstOf(WhenEnded(reply), Patience());
        if (reply.IsDone())
            TakeReply(request, reply);
        else
            AwaitSilent(request, reply).AddTo(_tasks);
        if (!self)
            co_return;
        if (request->Is == State::Waiting)
            co_await Delay(SecondsToResend);
    }
    _isRunning = false;
}

/// One that is not kept does not wait for an earlier call whose answer may be long in coming.
void CallQueue::FailStuck()
{
    const auto isResting = [](const RequestPtr& request) { return request->Is == State::Resting && !request->IsDue(); };
    if (std::ranges::none_of(_requests, isResting)) // which spares a long queue the comparison of each with each
        return;
    const Ref self(this);
    for (const RequestPtr& request : std::deque(_requests))
    {
        if (!self || !IsConnected())
            return;
        const bool canWait = request->Is != State::Waiting || request->IsKept();
        const Request* const blocker = canWait ? nullptr : BlockerOf(*request);
        if (!blocker || blocker->Is != State::Resting || blocker->IsDue())
            continue;
        End(request);
        Fail(request, ClientError(ClientErrorType::NakamaRpcTimeoutError,
                                  Format("{0} waits for an earlier call", request->Api)));
    }
}

/// The oldest that may leave; none as long as nothing can.
CallQueue::RequestPtr CallQueue::Next() const
{
    const auto mayLeave = [this](const RequestPtr& request) { return request->IsDue() && !BlockerOf(*request); };
    const auto next = IsConnected() ? std::ranges::find_if(_requests, mayLeave) : _requests.end();
    return next != _requests.end() && (*next)->Storing.IsDone() ? *next : nullptr;
}

/// The earlier call that must be answered first, so that one of the two can be paid; null if there is none.
const CallQueue::Request* CallQueue::BlockerOf(const Request& request) const
{
    for (const RequestPtr& earlier : _requests)
    {
        if (earlier.get() == &request)
            return nullptr;
        if (earlier->Is != State::Overdue && (earlier->IsKept() || request.IsKept()) &&
            KeptCalls::MustFollow(request.Api, earlier->Api))
            return earlier.get();
    }
    return nullptr;
}

Task<std::string> CallQueue::Send(Request& request)
{
    request.Is = State::Sent;
    if (!request.RpcId)
        request.RpcId = NextRpcId();
    if (request.Number == 0)
        request.Number = ++_sentCount;
    return _socket->Rpc(request.Api, Records::ToText(CallEnvelope{*request.RpcId, request.Data}));
}

/// The provider counts answers, so calls that pass each other would get the same id, and the server would take one for
/// a repeat of the other.
int32_t CallQueue::NextRpcId()
{
    const int64_t current = _rpcIdProvider ? _rpcIdProvider() : 0;
    auto id = static_cast<int32_t>(current + 1);
    while (std::ranges::count(_recentRpcIds, id) > 0)
        ++id;
    _recentRpcIds.push_back(id);
    if (_recentRpcIds.size() > MostRecentIds)
        _recentRpcIds.pop_front();
    return id;
}

Task<> CallQueue::AwaitSilent(RequestPtr request, Task<std::string> reply)
{
    request->Is = State::Silent;
    const float rest = static_cast<float>(_settings.SocketRetriesCooldownMs) / 1000 - SecondsOfPatience;
    co_await FirstOf(WhenEnded(reply), RealDelay(rest));
    // The answer to an earlier sending may have ended it meanwhile.
    if (!reply.IsDone() && request->Is != State::Over)
        OnTimeOut(request);
    co_await WhenEnded(reply);
    TakeReply(request, reply);
}

void CallQueue::TakeReply(const RequestPtr& request, const Task<std::string>& reply)
{
    try
    {
        if (reply.IsCancelled())
            throw MetaError("", MetaError::Kind::ConnectionLost);
        if (request->IsKept() && !KeptCalls::RefusalIn(reply.Result()))
            throw MetaError("The reply cannot be read: " + reply.Result());
        OnAnswer(request, reply.Result());
    }
    catch (const MetaError& error)
    {
        // What has timed out has been dealt with by then.
        if (request->Is == State::Sent || request->Is == State::Silent)
            OnError(request, error);
    }
}

void CallQueue::OnAnswer(const RequestPtr& request, std::string reply)
{
    // One that has left twice may be answered twice.
    if (request->Is == State::Over)
        return;
    End(request);
    if (request->IsKept())
        KeptCalls::Remove(*request->RpcId);

    // The reply is applied in here, so the next call's id already counts this one.
    const bool isAwaited = !request->Done.IsDone();
    const bool isOvertaken = IsOvertaken(*request);
    _newestAnswered = std::max(_newestAnswered, request->Number);
    if (isOvertaken || !isAwaited)
        _lateReplyReceived.Execute(reply);
    if (isAwaited)
        request->Done.SetResult(isOvertaken ? WithoutDiff(reply) : std::move(reply));
}

void CallQueue::OnError(const RequestPtr& request, const MetaError& error)
{
    const bool isLost = error.Cause == MetaError::Kind::ConnectionLost;
    request->Is = State::Waiting;
    if (error.Cause == MetaError::Kind::NotConnected || (isLost && request->IsKept()))
        return;
    if (Mentions(error, CannotSaveError))
    {
        // The calls keep their order, so that nothing is lost while the player puts the fault right.
        Close();
        return _errorOccured.Execute(ClientError(ClientErrorType::NakamaStorageError, error.what()));
    }
    if (request->IsKept())
        return OnKeptError(request, error.what());

    // An error in answer to a repeat does not tell whether the first sending was acted on.
    const bool mayHaveCounted = isLost || request->FailureCount > 0;
    ++request->FailureCount;
    if (!mayHaveCounted)
    {
        End(request);
        const bool hasNoInternet = Mentions(error, "Cannot connect to destination host");
        Fail(request,
             hasNoInternet ? ClientError(ClientErrorType::NoInternet) : ReportFailedCall(*request, error.what()));
    }
    else if (request->Done.IsDone())
    {
        if (!isLost && request->FailureCount >= MostSendings)
            End(request);
    }
    else if (request->FailureCount >= _settings.SocketRetriesCount)
        Fail(request, ReportFailedCall(*request, Format("The operation has timed out after {0} failed attempts",
                                                        request->FailureCount)));
}

void CallQueue::OnTimeOut(const RequestPtr& request)
{
    const ClientError error(ClientErrorType::NakamaRpcTimeoutError,
                            Format("The operation has timed out {0}", _settings.SocketRetriesCooldownMs));
    if (request->IsKept())
    {
        const Ref self(this);
        _errorOccured.Execute(error);
        if (self)
            OnKeptError(request, error.DetailedMessage);
        return;
    }
    ++request->FailureCount;
    request->Is = State::Overdue;
    const auto isOverdue = [](const RequestPtr& other) { return other->Is == State::Overdue; };
    if (std::ranges::count_if(_requests, isOverdue) > MostOverdueCalls)
        End(*std::ranges::find_if(_requests, isOverdue));
    Fail(request, error);
}

void CallQueue::OnKeptError(const RequestPtr& request, const std::string& message)
{
    if (++request->FailureCount >= MostFailures)
    {
        End(request);
        KeptCalls::Remove(*request->RpcId);
        return Fail(request, ReportFailedCall(*request, Format("It has failed {0} times. {1}", MostFailures, message)));
    }
    // The next game goes on from here.
    KeptCalls::SetFailureCount(*request->RpcId, request->FailureCount);
    request->Is = State::Resting;
    request->RestsUntil =
        Time::RealNow() + (request->FailureCount < MostFailuresInARow ? SecondsToResend : SecondsToRest);
}

void CallQueue::Fail(const RequestPtr& request, const ClientError& error)
{
    _errorOccured.Execute(error);
    request->Done.SetResult(std::nullopt);
}

void CallQueue::End(const RequestPtr& request)
{
    request->Is = State::Over;
    std::erase(_requests, RequestPtr(request));
}

ClientError CallQueue::ReportFailedCall(const Request& request, const std::string& message)
{
    Log::Error(Format("NakamaClient can't send api:{0} \n{1}", request.Api, message));
    return ClientError(ClientErrorType::NakamaRpcError, message);
}
}
