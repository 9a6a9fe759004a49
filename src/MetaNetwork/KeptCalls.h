#pragma once

#include "Engine/Base/Records.h"
#include "Engine/Tasks/TaskHandle.h"
#include "Shared/User/Calls/RemoteCall.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game
{
/// A call that the server has not answered.
struct KeptCall
{
    RECORD(KeptCall)

    std::string UserId;
    std::string Api;
    std::string Data;
    /// The same each time it leaves, so that the server knows it again.
    int RpcId = 0;
    /// How often the server has given no answer, or an error that leaves open whether the call has counted.
    int FailureCount = 0;
};

/// The calls by which the player is paid, and those without which nothing would be. They are kept on this device until
/// the server has answered, so that a game that is killed leaves them to the next.
namespace KeptCalls
{
bool Includes(std::string_view api);
/// Whether the player waits for what it brings.
bool Pays(std::string_view api);
/// Names what a call pays for. As long as one is unanswered, no other shall claim the same thing.
std::string ThingOf(std::string_view api, std::string_view data);
template <class Parameters>
std::string ThingOf(const RemoteCall<Parameters>& call, const std::type_identity_t<Parameters>& parameters)
{
    return ThingOf(call.Name, Engine::Records::ToText(parameters));
}
/// Whether a call must not reach the server before an earlier one is answered, which could then no longer be paid.
bool MustFollow(std::string_view api, std::string_view earlier);

/// What the reply to one says: the reason of a refusal, or nothing if the call has counted. None if it cannot be read,
/// and so is no answer.
std::optional<std::string> RefusalIn(std::string_view reply);

struct Addition
{
    int RpcId = 0;
    /// The call may leave once this has ended. If the game is killed after that, the next one knows of the call.
    Engine::TaskHandle Storing;
};
/// Gives the call its id.
Addition Add(std::string userId, std::string api, std::string data);
void SetFailureCount(int rpcId, int count);
void Remove(int rpcId);
std::vector<KeptCall> Of(std::string_view userId);
}
}
