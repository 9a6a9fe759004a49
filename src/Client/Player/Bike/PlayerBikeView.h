#pragma once

#include "Client/Player/Bike/DetailPace.h"
#include "Client/Player/Bike/PlayerViewBase.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Engine/Animation/StateSignals.h"
#include "Engine/Reactive/Relay.h"

namespace Game
{
class BikePhysics;

struct BikeKind
{
    using Skin = PlayerBikeSkin;
    using SkinParams = PlayerBikeSkinParams;

    struct ViewParams
    {
        PlayerObjectParams Owner;
        Ref<IPlayerViewSkinFactory<BikeKind>> ViewSkinFactory;
        Ref<BikePhysics> Physics;
    };
};

/// Moves the bike's skin with its physics, and keeps its paint, flag, lights and cargo right. It changes no physics.
class PlayerBikeView final : public PlayerViewBase<BikeKind>
{
    GAME_COMPONENT(PlayerBikeView, BikeKind::ViewParams)

    /// What the lights face instead of the world's camera, for this use.
    void InjectCamera(Ref<Transform> cameraTransform) { _cameraTransform = cameraTransform; }
    /// Gives the skin the paint and the flag that the owner has, in place of any that were tried on it.
    void UpdateSkinCustomization(PlayerBikeSkin& skin) const;
    /// Only one of `UserEmoticons::Codes` is shown, so the address may be a stranger's.
    void ShowEmoticon(const std::string& emoticonAddress) const;

    // They tell of whichever skin it has.
    Observable<StateMoment> StuntFinished() const { return _stuntFinished; }
    Observable<float> InAirCalculatedTime() const { return _inAirCalculatedTime; }
    float GetTimeInAir() const;

protected:
    void Init() override;

private:
    /// What a physics step leaves of the parts that move. Frames show the way between two, as they do for the body.
    struct Posture
    {
        static Posture Of(const BikePhysics& bike);
        BikePosture PartsTowards(const Posture& next, float share) const;

        /// Degrees.
        float WheelLift = 0;
        BikePosture Parts;
    };

    PlayerBikeSkinParams GetSkinParams() override;
    void OnSkinChanged(PlayerBikeSkin& skin) override;
    void UpdateVisual() override;

    void ShowWheelLift(float degrees) const;
    void UpdateBikeLights() const;
    void FollowCustomization(PlayerBikeSkin& skin) const;
    void FollowCargo(PlayerBikeSkin& skin) const;

    // They stand at the rear and at the front axle: a wheelie turns the first and a stoppie the second.
    Ref<Transform> _rotationRoot;
    Ref<Transform> _frontWheelRotationRoot;

    Ref<Transform> _cameraTransform;
    Posture _stepBefore;
    Posture _lastStep;
    Relay<StateMoment, ReactiveCommand> _stuntFinished;
    Relay<float, ReactiveCommand> _inAirCalculatedTime;
    DetailPace _details;
};
}
