#pragma once

// What stands in the city for a collectable near the player. All three come from the pool.

#include "Client/City/CityMarkers.h"
#include "Client/ClientInitializableComponent.h"

namespace Game
{
class BikeColliderDetector;
class CollectableSettings;
class TweenAnimation;

/// What marks the place: on the ground, or in the air.
class CollectableVisualView final : public InitializableComponent<>
{
    GAME_COMPONENT(CollectableVisualView, Unit)
};

struct CollectableRewardViewParams
{
    CollectableBonusType BonusType = CollectableBonusType::Unique;
    std::string MoneyCode;
};

/// The thing to take, by what it pays. Without a pair for that it shows nothing.
class CollectableRewardView final : public InitializableComponent<CollectableRewardViewParams>
{
    GAME_COMPONENT(CollectableRewardView, CollectableRewardViewParams)

    struct Pair
    {
        RECORD(Pair)

        CollectableBonusType BonusType = CollectableBonusType::Unique;
        std::string MoneyType;
        Ref<SceneObject> MoneyAnchor;
    };

private:
    void Init() override;

    std::vector<Pair> _visualPairs;
    Ref<TweenAnimation> _spin;
};

struct CollectableRuntimeViewParams
{
    Ref<Game::CollectableSettings> CollectableSettings;
    CollectableData Data;
    /// Empty if the game data does not know the collectable.
    std::string MoneyCode;
};

/// The trigger, with the look and the reward inside it.
class CollectableRuntimeView final : public ClientInitializableComponent<CollectableRuntimeViewParams>
{
    GAME_COMPONENT(CollectableRuntimeView, CollectableRuntimeViewParams)

    /// Fires when the own bike touches it, unless that has crashed.
    Observable<> Touched() const;

private:
    void Init() override;

    Ref<BikeColliderDetector> _bikeDetector;
    Ref<SceneObject> _visualAnchor;
    Ref<CollectableRewardView> _rewardView;
};
}
