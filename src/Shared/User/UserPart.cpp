/*
 * Fills a part from a stored document along the same path as from a server diff, and wraps calls
 * so that a model's callback runs on the result before it reaches the caller.
 */
#include "Shared/User/UserPart.h"

#include "Engine/Base/Format.h"
#include "Runtime/Log.h"
#include "Shared/User/Diff.h"
#include "Shared/User/IServerTimeSystem.h"

namespace Game
{
IUserModel::IUserModel(const UserServices& services)
    : _content(services.Content), _serverTime(services.ServerTime), _client(services.Client)
{
}

RpcCall IUserModel::Then(RpcCall call, std::function<void(RpcResult&)> onResult)
{
    return RpcCall(Observe(std::move(call), std::move(onResult)));
}

Task<RpcResult> IUserModel::Observe(RpcCall call, std::function<void(RpcResult&)> onResult)
{
    RpcResult result = co_await call;
    onResult(result);
    co_return result;
}

int64_t IUserModel::Now() const
{
    return _serverTime.GetTimeSec();
}

void IUserPart::Initialize(const StoredObject& document)
{
    try
    {
        Diff diff;
        // The stored value is text whose `data` is itself JSON text, hence two rounds of parsing.
        const Json section = Json::Parse(Records::FromText<StoredSection>(document.Value).data);
        // Fills only this part's field, so the diff looks like one from the server with a single
        // section.
        Records::Read(section, *_section.Type, _section.In(&diff));
        ApplyDiff(diff);
    }
    catch (const std::exception& error)
    {
        Log::Error(Format("Unable to parse storage object. Reason: {0} (document \"{1}\")", error.what(), KeyId()));
    }
}
}
