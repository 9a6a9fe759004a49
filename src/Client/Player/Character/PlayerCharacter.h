#pragma once

#include "Client/Player/Bike/PlayerWorld.h"
#include "Engine/Animation/AnimatorController.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
struct Contact;
}

namespace Game
{
class CharacterMotor;
class PlayerBike;
class PlayerCharacterView;
struct CharacterKind;
template <class Kind>
class IPlayerViewSkinFactory;

struct PlayerCharacterParams
{
    PlayerObjectParams Owner;
    /// Without one the rider is not seen.
    Ref<IPlayerViewSkinFactory<CharacterKind>> ViewSkinFactory;
    /// Initialised.
    Ref<PlayerBike> Bike;
};

/// A player's rider, a child of its bike. It rides, lies as a ragdoll after a crash, or walks.
class PlayerCharacter final : public InitializableComponent<PlayerCharacterParams>
{
    GAME_COMPONENT(PlayerCharacter, PlayerCharacterParams)

    struct PositionAndDirection
    {
        Vector3 Position;
        /// Level.
        Vector3 Direction;
    };

    /// What every limb is given when a rider who is turned like that is thrown off by `contact`, which may be empty.
    static Vector3 CrashImpulse(const Contact& contact, Quaternion rider, Vector3 bikeUp);

    PlayerCharacterView& View() const { return *_view; }
    const ReadOnlyProperty<bool>& IsOnBike() const { return _isOnBike; }
    bool IsCrashed() const;
    /// The velocity on foot.
    Vector3 Velocity() const;
    /// The skin's, which follows a ragdoll; without a skin, the rider's own.
    Transform& CameraTarget() const;
    PositionAndDirection GetPlayerPositionAndDirection() const;

    /// Off a bike that has not crashed, the rider walks.
    void SetOnBike(bool isOnBike);
    void SetRagdollEnabled(bool isRagdollEnabled);
    /// Back onto the seat.
    void ResetState();
    /// On foot: x sideways, z forwards.
    void SetInput(Vector3 inputAxes) const;

    // These go on to the view.
    void SetStuntButton(int stuntButton) const;
    void InterruptStunt() const;
    void OverrideClips(const ClipsByName& clips) const;

protected:
    void Init() override;

private:
    void OnCrash(const Contact& contact);

    Ref<PlayerCharacterView> _view;
    Ref<Transform> _cameraTarget;
    Ref<CharacterMotor> _characterMotor;

    ReactiveProperty<bool> _isOnBike;
};
}
