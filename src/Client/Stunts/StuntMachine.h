#pragma once

#include "Client/Stunts/StuntModel.h"

namespace Game
{
class Content;
class ITimeProvider;
class PlayerBase;
class StuntsModel;

/// What `PlayerBase::PerformStunt` takes.
namespace StuntPose
{
inline constexpr int Riding = 0;
inline constexpr int InAir = 1;

constexpr int OfButton(int button)
{
    return button + 2;
}
}

/// Leads one stunt through its states, by game time and for as long as its button is held. Make it with `make_shared`:
/// the end of its stunt may start the next, which lets go of this machine in the middle of a call.
class StuntMachine final : public std::enable_shared_from_this<StuntMachine>
{
public:
    /// Seconds.
    static constexpr float PreparationTime = 0.25f;
    static constexpr float CompletionTime = 0.25f;

    /// The button that is held now.
    using StuntResolver = std::function<std::optional<int>()>;

    /// All that it takes by reference must outlast its `Dispose`.
    StuntMachine(std::shared_ptr<StuntModel> stunt, StuntsModel& stuntsModel, const ITimeProvider& timeProvider,
                 StuntResolver resolver, PlayerBase& player, const Content& content);

    void Dispose() { _frames.Clear(); }

private:
    void Tick();
    void TickPreparation();
    void TickExecution();
    void ChangeState(StuntState next);
    bool IsStuntButtonPressed() const;

    std::shared_ptr<StuntModel> _stunt;
    StuntsModel& _stuntsModel;
    const ITimeProvider& _timeProvider;
    StuntResolver _resolver;
    PlayerBase& _player;
    const Content& _content;

    /// Seconds in the present state. For a dropped stunt they count back, as the rider returns the way he came.
    float _runningTime = 0;
    float _extraRewardRunning = 0;
    bool _dropped = false;
    bool _baseRewardReceived = false;
    DisposableSlot _frames;
};
}
