#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Shared/User/Calls/RemoteCall.h"
#include "Shared/User/DiffMember.h"
#include "Shared/User/UserDiffHandler.h"
#include "Shared/User/UserParts.h"

namespace Game
{
class Content;
class IServerTimeSystem;

/// What every part is given. All of it outlives the player's state.
struct UserServices
{
    UserDiffHandler& Client;
    const Game::Content& Content;
    const IServerTimeSystem& ServerTime;
};

/// A piece of the player's state: what views see of it, and how it talks to the server.
class IUserModel : public Object
{
public:
    /// Fires after the model has applied a diff. Later parts have not yet: see `UserDiffHandler::OnAfterApplyDiff`.
    Observable<> Updated() const { return _updated; }

protected:
    explicit IUserModel(const UserServices& services);

    /// The shape of every action: the call is sent only if the local check holds.
    template <class Parameters>
    RpcCall CallIf(bool isAllowed, RemoteCall<Parameters> call, const std::type_identity_t<Parameters>& parameters,
                   const RpcAnalyticsData& analyticsData = {})
    {
        return isAllowed ? Call(call, parameters, analyticsData) : RpcCall::NotAllowed();
    }

    template <class Parameters>
    RpcCall Call(RemoteCall<Parameters> call, const std::type_identity_t<Parameters>& parameters = {},
                 const RpcAnalyticsData& analyticsData = {})
    {
        return _client.Rpc(call, parameters, analyticsData);
    }

    /// The model sees the result, and may amend it, before any caller does, and also if none waits for it.
    RpcCall Then(RpcCall call, std::function<void(RpcResult&)> onResult);

    /// Unix seconds of the server's clock.
    int64_t Now() const;

    const Content& _content;
    const IServerTimeSystem& _serverTime;
    ReactiveCommand<> _updated;

private:
    Task<RpcResult> Observe(RpcCall call, std::function<void(RpcResult&)> onResult);

    UserDiffHandler& _client;
};

/// A model that owns one section of the diff.
class IUserPart : public IUserModel
{
public:
    /// The key of the stored document; empty if there is none.
    std::string_view KeyId() const { return DocumentKey(_section); }
    bool IsStoredOnServer() const { return !KeyId().empty(); }

    /// Applies a stored document as if it had come in a diff. One that is broken is logged.
    void Initialize(const StoredObject& document);
    /// Applies the part's own section, if the diff has it. Throws if the section makes no sense.
    virtual void ApplyDiff(const Diff& diff) = 0;

protected:
    IUserPart(const UserServices& services, const FieldDesc& section) : IUserModel(services), _section(section) {}

private:
    const FieldDesc& _section;
};

template <class Section>
class UserPart : public IUserPart
{
public:
    void ApplyDiff(const Diff& diff) final
    {
        if (diff.*_member)
            Apply(*(diff.*_member));
    }

    /// A diff with nothing but this section.
    auto MapDiff(Section section) const { return DiffWith(_member, std::move(section)); }

protected:
    UserPart(const UserServices& services, DiffMember<Section> member)
        : IUserPart(services, SectionField(member)), _member(member)
    {
    }

private:
    virtual void Apply(const Section& section) = 0;

    DiffMember<Section> _member;
};
}
