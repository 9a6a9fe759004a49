#pragma once

#include "Engine/Base/Records.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Shared/Link/ClientError.h"
#include "Shared/Link/StoredObject.h"
#include "Shared/User/Calls/RemoteCall.h"
#include "Shared/User/RpcAnalyticsData.h"
#include "Shared/User/RpcCall.h"

namespace Game
{
struct Diff;
class IMetaLink;
class RpcIdProvider;

/// Where diffs go; implemented by `User`, which is built after the handler.
class IDiffReceiver
{
public:
    virtual ~IDiffReceiver() = default;

    /// False if a section could not be applied; the others were.
    virtual bool ApplyDiff(const Diff& diff) = 0;
    /// The call id of the last context applied.
    virtual int ConfirmedRpcId() const = 0;
};

/// The one front through which the player's state changes: it sends remote calls, and applies the diffs of their
/// replies and of the server's notifications.
class UserDiffHandler : public Object
{
public:
    /// Real seconds that the server has to pay for an advert.
    static constexpr float ValidationTimeout = 15;

    /// Both must outlive the handler.
    UserDiffHandler(IMetaLink& link, RpcIdProvider& rpcIds);

    /// Call it once, before the first call.
    void InjectUser(IDiffReceiver& user);

    template <class Parameters>
    RpcCall Rpc(RemoteCall<Parameters> call, const std::type_identity_t<Parameters>& parameters,
                const RpcAnalyticsData& analyticsData = {})
    {
        return RpcCall(Send(std::string(call.Name), Records::ToText(parameters), analyticsData));
    }

    /// The first member of the reply's custom data; none if the call failed or that is no `T`.
    template <class T, class Parameters>
    Task<std::optional<T>> RpcForValue(RemoteCall<Parameters> call, std::type_identity_t<Parameters> parameters = {})
    {
        const RpcCall sent = Rpc(call, parameters);
        const RpcResult result = co_await sent;
        T value{};
        if (!result.Succeeded() || !ReadFirstMember(result.CustomData, TypeOf<T>, &value))
            co_return std::nullopt;
        co_return value;
    }

    Task<std::optional<std::vector<StoredObject>>> GetCollectionData(std::string collection,
                                                                     std::vector<std::string> keys);

    /// True once a notification has paid for an advert, whose diff is then reported with `analyticsData`; false if
    /// none has in time.
    Task<bool> WaitForValidation(RpcAnalyticsData analyticsData = {});

    /// Fires for each call that the server refused or whose reply cannot be read.
    Observable<ClientError> ErrorOccured() const { return _errorOccured; }
    Observable<> OnBeforeApplyDiff() const { return _beforeApplyDiff; }
    /// The parts' own signals fire while later parts are still unchanged. A view of several parts waits for this one.
    Observable<RpcAnalyticsData> OnAfterApplyDiff() const { return _afterApplyDiff; }

private:
    struct ServerResponse;

    Task<RpcResult> Send(std::string api, std::string parametersJson, RpcAnalyticsData analyticsData);
    RpcResult HandleReply(const std::string& api, const std::optional<std::string>& text,
                          const RpcAnalyticsData& analyticsData);
    void HandleLateReply(const std::string& text);
    void HandleNotification(const std::string& text);

    std::optional<ServerResponse> TryParseLogicResponse(const std::string& text);
    void ReadSections(const Json& json, ServerResponse& response);
    bool ReadFirstMember(const Json& customData, const ValueType& type, void* value);
    void CheckSession(const Diff& diff);
    bool Apply(const ServerResponse& response, const RpcAnalyticsData& analyticsData);
    void Raise(ClientErrorType type, std::string detail);

    IMetaLink& _link;
    RpcIdProvider& _rpcIds;
    Ref<IDiffReceiver> _user;
    /// For each field of `Diff`, the call id as of which it was last applied.
    std::vector<int> _sectionRpcIds;
    /// What analytics are told of the latest wait for a validation, while one lasts.
    RpcAnalyticsData _validationAnalyticsData;
    ReactiveCommand<> _validated;
    ReactiveCommand<ClientError> _errorOccured;
    ReactiveCommand<> _beforeApplyDiff;
    ReactiveCommand<RpcAnalyticsData> _afterApplyDiff;
    DisposableGroup _subscriptions;
};
}
