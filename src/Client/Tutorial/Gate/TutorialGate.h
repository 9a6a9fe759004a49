#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
class DeliveryMission;

/// The indexes of the tutorial's steps at which other systems open.
namespace TutorialIndex
{
inline constexpr int Nitro = 4;
inline constexpr int SlotUpgrade = 6;
inline constexpr int BikeMission = 8;
inline constexpr int BikeCollect = 9;
}

/// What the rest of the game asks of the tutorial: `Client().Tutorial->IsAllowedOnStep(TutorialIndex::Nitro)`.
/// While no tutorial leads it, it is open and counts as completed.
class TutorialGate final : public Object
{
public:
    /// Whether the player is at that step or past it, or no step is running.
    bool IsAllowedOnStep(int index) const;
    bool IsOnStep(int index) const { return _step.Value() == index; }
    /// Delivers once, when that step is allowed. It first looks a frame later, so that a system which is built before
    /// the tutorial is judged by the step that the tutorial then takes up.
    Observable<> UnblockOnStep(int index) const;

    const ReadOnlyProperty<bool>& TutorialCompleted() const { return _tutorialCompleted; }
    /// While true, a mission that was accepted does not begin.
    const ReadOnlyProperty<bool>& TimeFreeze() const { return _timeFreeze; }
    /// The tutorial's own delivery. While there is one, the map shows no other.
    const std::shared_ptr<Game::DeliveryMission>& DeliveryMission() const { return _deliveryMission; }
    /// The map fills in its marks anew.
    Observable<> ObserveMapRedraw() const { return _mapRedraw; }

    // The tutorial calls these.

    /// Lets the tutorial lead from now on. It is not completed, and no step is running yet.
    void Begin();
    void SetStep(std::optional<int> index) { _step.SetValue(index); }
    /// Opens every gate and lets time run.
    void Finish();
    void SetTimeFreeze(bool isFrozen) { _timeFreeze.SetValue(isFrozen); }
    void SetDeliveryMission(std::shared_ptr<Game::DeliveryMission> mission) { _deliveryMission = std::move(mission); }
    void ForceMapRedraw() { _mapRedraw.Execute(); }

private:
    ReactiveProperty<std::optional<int>> _step;
    ReactiveProperty<bool> _tutorialCompleted{true};
    ReactiveProperty<bool> _timeFreeze;
    ReactiveCommand<> _mapRedraw;
    std::shared_ptr<Game::DeliveryMission> _deliveryMission;
};
}
