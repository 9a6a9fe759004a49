#pragma once

#include "Engine/Base/Records.h"
#include "Engine/Reactive/Observable.h"
#include "Engine/Tasks/Task.h"
#include "Shared/Link/CallEnvelope.h"
#include "Shared/Link/StoredObject.h"

namespace Game
{
/// What the player's state needs of the meta-server client. Nothing here throws: a failure is an empty result, and
/// the client has by then told its cause on its own error signal.
class IMetaLink
{
public:
    virtual ~IMetaLink() = default;

    /// Queues a call and yields the text of its reply. Calls leave in the order they were made, and the next not before
    /// whoever awaits this one has gone on, unless the reply takes its time. Cancelling the task does not take the call
    /// back.
    virtual Engine::Task<std::optional<std::string>> RpcText(std::string api, std::string parametersJson) = 0;

    /// The record is written at once, so it may change or go while the call waits.
    template <class Parameters>
    Engine::Task<std::optional<std::string>> Rpc(std::string_view api, const Parameters& parameters)
    {
        return RpcText(std::string(api), Engine::Records::ToText(parameters));
    }

    /// Reads those of the player's own documents that exist.
    virtual Engine::Task<std::optional<std::vector<StoredObject>>> GetCollectionData(std::string collection,
                                                                                     std::vector<std::string> keys) = 0;

    /// The content of each notification.
    virtual Engine::Observable<std::string> NotificationReceived() const = 0;

    /// The reply to a call that had already failed by time-out. The server has acted on it, so its diff counts. A
    /// later reply may have overtaken it; the call ids in their contexts tell.
    virtual Engine::Observable<std::string> LateReplyReceived() const = 0;
};
}
