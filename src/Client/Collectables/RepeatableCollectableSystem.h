#pragma once

#include "Client/City/CityMarkers.h"
#include "Engine/Reactive/Observable.h"
#include "Shared/User/RpcCall.h"

namespace Game
{
class Content;
class IServerTimeSystem;
class UserRepeatableCollectables;

/// The kind of each repeatable collectable in the city. Those of a kind that is hidden or unknown are left out.
class RepeatableCollectableCollection
{
public:
    RepeatableCollectableCollection(std::span<const CollectableData> datas, const Content& content);

    /// Empty for one that it does not have.
    std::string GetCodeById(int id) const;

private:
    std::unordered_map<int, std::string> _codes;
};

/// Knows when each repeatable collectable is back, and has the player's state announce it at that time.
class RepeatableCollectableSystem final : public Object
{
public:
    RepeatableCollectableSystem(RepeatableCollectableCollection resolver, UserRepeatableCollectables& userModel,
                                const IServerTimeSystem& serverTime, const Content& content);
    void Dispose();

    /// Seconds until it can be taken; then below 1.
    int64_t GetCoolDownSec(int id) const;
    /// Not allowed for one that is cooling down.
    RpcCall Collect(int id);
    /// One has been taken, or is back.
    Observable<> Changed() const;

private:
    void RestartTimers();

    RepeatableCollectableCollection _resolver;
    UserRepeatableCollectables& _userModel;
    const IServerTimeSystem& _serverTime;
    const Content& _content;
    DisposableSlot _updates;
    DisposableSlot _nextReturn;
};
}
