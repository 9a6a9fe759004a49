#pragma once

#include "Client/Player/LobbyBikeSpawner.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class BikeAnimationController;

struct StuntDemoAnimationParams
{
    Ref<IPlayer> Player;
    Ref<PlayerFactories> Factories;
    /// Takes the riding display away for as long as its handle lives.
    std::function<Disposable()> HideHud;
};

/// A stage far above the world, on which the player's bike and rider hang in the air and show stunts. While it is
/// shown, its camera makes the picture.
class StuntDemoAnimation final : public InitializableComponent<StuntDemoAnimationParams>
{
    GAME_COMPONENT(StuntDemoAnimation, StuntDemoAnimationParams)

    /// Seconds for which a pose is held.
    static constexpr float LoopTime = 0.8f;
    static constexpr float RunTime = 1.5f; ///< Seconds of a whole showing.

    void Show(int bikeId);
    void Hide() { _showing.Clear(); }
    /// Delivers when the showing is over; at once if there is nothing to show, or nobody yet to show it.
    Observable<> Play(const std::string& stuntCode);
    void Stop() const;

protected:
    void Init() override;

private:
    void TakeOff();
    /// The controllers of the bike and the rider; none until both are there.
    std::vector<Ref<BikeAnimationController>> Animations() const;
    void SetStunt(int stuntId) const;

    /// Has a `StuntDemoStage`. It is made for each showing: most players never see it.
    Ref<SceneObject> _stageTemplate;

    LobbyBikeSpawner _spawner;
    DisposableSlot _endOfPose;
    DisposableGroup _showing;
};

class StuntDemoStage final : public Component
{
    OBJECT_TYPE(StuntDemoStage)

    Ref<Transform> BikeSpawnRoot;
    Ref<Transform> Camera;
};
}
