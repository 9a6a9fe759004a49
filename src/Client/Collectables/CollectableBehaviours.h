#pragma once

#include "Client/City/CityMarkers.h"
#include "Engine/Reactive/Observable.h"

namespace Game
{
class Content;
class IAnalytics;
class RepeatableCollectableSystem;
class UserCollectables;

/// The rules of one collectable. It knows no view.
class CollectableBehaviourBase
{
public:
    explicit CollectableBehaviourBase(CollectableData data) : _data(std::move(data)) {}
    virtual ~CollectableBehaviourBase() = default;

    const CollectableData& Data() const { return _data; }
    Vector3 Position() const { return _data.Position; }

    virtual bool IsCollectableAvailable() const = 0;
    /// Fires when `IsCollectableAvailable` may have changed by something other than `HandleCollectableTaken`.
    virtual Observable<> ObserveCollectableRefresh() const = 0;
    /// Empty if the game data does not know it.
    virtual std::string GetRewardMoneyCode() const = 0;
    virtual void HandleCollectableTaken() = 0;

private:
    CollectableData _data;
};

struct CollectableBehaviourFactory
{
    std::unique_ptr<CollectableBehaviourBase> CreateBehaviour(const CollectableData& data) const;

    Ref<RepeatableCollectableSystem> Repeatables;
    Ref<UserCollectables> Uniques;
    Ref<IAnalytics> Analytics;
    const Game::Content* Content = nullptr;
};
}
