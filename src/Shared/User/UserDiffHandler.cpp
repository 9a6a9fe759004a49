/*
 * Sends calls to the server and turns replies, late replies and notifications into diffs for the
 * injected user. All three are parsed by `TryParseLogicResponse` and, if they carry no error, go
 * to `Apply`, which notes in `_sectionRpcIds` the count with which each section last came. Late
 * replies and notifications first lose the sections that are already known, while a reply in time
 * is applied as it is. `InjectUser` must come first, since without a user nothing is applied.
 */
#include "Shared/User/UserDiffHandler.h"

#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"
#include "Shared/Link/IMetaLink.h"
#include "Shared/Link/RpcIdProvider.h"
#include "Shared/User/Diff.h"

namespace Game
{
/// A reply or a notification.
struct UserDiffHandler::ServerResponse
{
    // Not empty when the server refused; the diff is then not applied.
    std::string Error;
    // Also true for an empty diff, which in `Changes` would look like none.
    bool HasDiff = false;
    Diff Changes;
    /// The server's count of the call that has made them.
    std::optional<int> RpcId;
    /// False if a section could not be read and was left out.
    bool IsWhole = true;
    Json CustomData;
};

namespace
{
bool HasSection(const Diff& diff, const FieldDesc& section)
{
    return section.Type->Count(section.In(&diff)) > 0;
}

void DropSection(Diff& diff, const FieldDesc& section)
{
    section.Type->Refill(section.In(&diff), 0);
}

/// Those that have come with the reply to the call `rpcId` or a later one.
void DropKnownSections(Diff& diff, std::span<const int> sectionRpcIds, int rpcId)
{
    // `index` follows the order of `Diff::Desc.Fields` and moves on for kept sections too. With
    // counts of 4 and 6 and an `rpcId` of 5, the first section stays and the second is dropped.
    size_t index = 0;
    for (const FieldDesc& section : Diff::Desc.Fields)
        if (sectionRpcIds[index++] >= rpcId)
            DropSection(diff, section);
}
}

UserDiffHandler::UserDiffHandler(IMetaLink& link, RpcIdProvider& rpcIds)
    : _link(link), _rpcIds(rpcIds), _sectionRpcIds(Diff::Desc.Fields.size())
{
}

void UserDiffHandler::InjectUser(IDiffReceiver& user)
{
    _user = &user;
    // Everything the user holds counts as known: at 12, the sections of a late reply with 12 are
    // dropped, while those of a notification with 12 still pass.
    std::ranges::fill(_sectionRpcIds, user.ConfirmedRpcId());
    // Without this, injecting a second user would have each message handled twice.
    _subscriptions.Clear();
    _link.NotificationReceived()
        .Subscribe([this](const std::string& text) { HandleNotification(text); })
        .AddTo(_subscriptions);
    _link.LateReplyReceived()
        .Subscribe([this](const std::string& text) { HandleLateReply(text); })
        .AddTo(_subscriptions);
}

Task<std::optional<std::vector<StoredObject>>> UserDiffHandler::GetCollectionData(std::string collection,
                                                                                  std::vector<std::string> keys)
{
    return _link.GetCollectionData(std::move(collection), std::move(keys));
}

Task<bool> UserDiffHandler::WaitForValidation(RpcAnalyticsData analyticsData)
{
    // Stored before the wait, as `HandleNotification` hands it to `Apply` when the reward comes.
    _validationAnalyticsData = std::move(analyticsData);
    const Task<int> first = FirstOf(FirstValue(_validated), RealDelay(ValidationTimeout));
    const int winner = co_await first;
    // 0 is the first of the two tasks, the validation; 1 is the timeout.
    co_return winner == 0;
}

Task<RpcResult> UserDiffHandler::Send(std::string api, std::string parametersJson, RpcAnalyticsData analyticsData)
{
    const auto sent = _link.RpcText(api, std::move(parametersJson));
    const std::optional<std::string> reply = co_await sent;
    co_return HandleReply(api, reply, analyticsData);
}

RpcResult UserDiffHandler::HandleReply(const std::string& api, const std::optional<std::string>& text,
                                       const RpcAnalyticsData& analyticsData)
{
    std::optional<ServerResponse> response = text ? TryParseLogicResponse(*text) : std::nullopt;
    if (!response)
    {
        // The server may have acted. Under the same id it would take an equal call that follows for a repeat.
        _rpcIds.RestartSession();
        return {};
    }
    // This comes before `Apply`, which can move the confirmed count to that of the reply, so that
    // the two would look equal.
    if (response->HasDiff)
        CheckSession(response->Changes);
    if (!response->Error.empty())
    {
        Raise(ClientErrorType::NakamaRpcLogicError, "Response: " + api + ";\nError: " + response->Error);
        return {.Outcome = RpcOutcome::Refused, .Error = response->Error};
    }
    // False also when some sections were applied and others not, so the caller gets no success for
    // half a change.
    if (!Apply(*response, analyticsData))
        return {};
    return {.Outcome = RpcOutcome::Succeeded, .CustomData = std::move(response->CustomData)};
}

void UserDiffHandler::HandleLateReply(const std::string& text)
{
    std::optional<ServerResponse> response = TryParseLogicResponse(text);
    if (!response || !response->Error.empty())
        return;

    if (response->RpcId)
        DropKnownSections(response->Changes, _sectionRpcIds, *response->RpcId);
    Apply(*response, {});
}

void UserDiffHandler::HandleNotification(const std::string& text)
{
    std::optional<ServerResponse> response = TryParseLogicResponse(text);
    if (!response)
        return;
    if (!response->Error.empty())
        return Raise(ClientErrorType::NakamaRpcLogicError, response->Error);

    // Asked before sections are dropped, since that may take the adverts or the money away. The
    // subscriber is the wait in `WaitForValidation`.
    const bool isAwaitedReward =
        _validated.SubscriberCount() > 0 && response->Changes.videoAds && response->Changes.money;
    // It may be late, or a repeat. One that follows its reply has the same count and is news.
    if (response->RpcId)
        DropKnownSections(response->Changes, _sectionRpcIds, *response->RpcId + 1);
    // The callbacks in `Apply` may destroy this handler, so it is checked before `_validated` is
    // touched.
    const Ref self = this;
    const bool isApplied = Apply(*response, isAwaitedReward ? _validationAnalyticsData : RpcAnalyticsData());
    if (self && isApplied && isAwaitedReward)
        _validated.Execute();
}

std::optional<UserDiffHandler::ServerResponse> UserDiffHandler::TryParseLogicResponse(const std::string& text)
{
    try
    {
        const Json json = Json::Parse(text);
        if (!json.IsObject())
            throw json.Unexpected("a reply");
        ServerResponse response;
        Records::ReadInto(json["error"], response.Error);
        response.CustomData = json["customData"];
        response.HasDiff = !json["diff"].IsNull();
        if (response.HasDiff)
            ReadSections(json["diff"], response);
        // Copied out, so the count remains when the context section itself is dropped.
        if (response.Changes.context)
            response.RpcId = response.Changes.context->rpcId;
        return response;
    }
    catch (const JsonError& error)
    {
        Raise(ClientErrorType::NakamaRpcParseError, error.what());
        return std::nullopt;
    }
}

void UserDiffHandler::ReadSections(const Json& json, ServerResponse& response)
{
    if (!json.IsObject())
        throw json.Unexpected("a diff");
    for (const FieldDesc& section : Diff::Desc.Fields)
    {
        const Json* member = json.Find(section.Name());
        if (!member)
            continue;
        try
        {
            Records::ReadField(*member, Diff::Desc, &response.Changes, {});
        }
        catch (const JsonError& error)
        {
            // Clears what was read before the error, so that a half-read section is not applied.
            // The loop goes on with the others.
            DropSection(response.Changes, section);
            response.IsWhole = false;
            Raise(ClientErrorType::NakamaRpcParseError, error.what());
        }
    }
}

bool UserDiffHandler::ReadFirstMember(const Json& customData, const ValueType& type, void* value)
{
    try
    {
        if (customData.Members().empty() || customData.Members().front().IsNull())
            throw customData.Unexpected("custom data with a value");
        // The first member is taken whatever its name.
        Records::Read(customData.Members().front(), type, value);
        return true;
    }
    catch (const JsonError& error)
    {
        Raise(ClientErrorType::NakamaRpcParseError, error.what());
        return false;
    }
}

void UserDiffHandler::CheckSession(const Diff& diff)
{
    // With 7 confirmed, a diff with 8 keeps the session; one with 7 or without a context starts a
    // new one.
    const bool hasCountMoved = diff.context && (!_user || diff.context->rpcId != _user->ConfirmedRpcId());
    if (hasCountMoved)
        return;
    Log::Info("User session changed.");
    _rpcIds.RestartSession();
}

bool UserDiffHandler::Apply(const ServerResponse& response, const RpcAnalyticsData& analyticsData)
{
    const Ref<IDiffReceiver> user = _user;
    if (!user)
        return false;

    const Diff& diff = response.Changes;
    // Read before the diff can move it; a response without a count takes the one confirmed so far.
    const int rpcId = response.RpcId.value_or(user->ConfirmedRpcId());
    size_t index = 0;
    for (const FieldDesc& section : Diff::Desc.Fields)
    {
        // Sections that did not come keep their older count, so a late reply may still fill them.
        if (HasSection(diff, section))
            _sectionRpcIds[index] = rpcId;
        ++index;
    }

    _beforeApplyDiff.Execute();
    const bool isApplied = user->ApplyDiff(diff);
    _afterApplyDiff.Execute(analyticsData);
    return isApplied && response.IsWhole;
}

void UserDiffHandler::Raise(ClientErrorType type, std::string detail)
{
    _errorOccured.Execute(ClientError(type, std::move(detail)));
}
}
