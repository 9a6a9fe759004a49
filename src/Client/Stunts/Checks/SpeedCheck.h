#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Tasks/Task.h"

namespace Engine
{
class Label;
}

namespace Game
{
class BikeColliderDetector;
class IPlayer;
class RewardSign;

struct SpeedCheckParams
{
    Ref<Transform> Camera;
    Ref<IPlayer> LocalPlayer;
};

/// A gate with a ladder of speeds to beat, "templates/checks/SpeedCheck". It stands from its `Init` until the last
/// speed is beaten.
class SpeedCheck final : public ClientInitializableComponent<SpeedCheckParams>
{
    GAME_COMPONENT(SpeedCheck, SpeedCheckParams)

    struct Take
    {
        std::string Code;
        /// The place in the ladder that the player had reached before the pass.
        int RequiredThresholdIndex = 0;
    };

    const std::string& Code() const { return _code; }
    /// Whether the gate stands.
    const ReadOnlyProperty<bool>& Active() const { return _active; }
    void SetActive(bool isActive);
    /// Fires once the server has paid for a pass.
    Observable<Take> OnTakeSpeedCheck() const { return _onTakeSpeedCheck; }

private:
    void Init() override;
    void Refresh();
    Task<> Pass(int speed);

    std::string _code;
    Ref<BikeColliderDetector> _detector;
    Ref<RewardSign> _sign;
    Ref<Label> _bestSpeedText;

    ReactiveProperty<bool> _active;
    ReactiveCommand<Take> _onTakeSpeedCheck;
};
}
