#pragma once

#include "Client/Player/Bike/NetworkType.h"
#include "Client/Player/Bike/Skin/SkinBase.h"
#include "Engine/Base/Color.h"
#include "Engine/Base/Random.h"
#include "Shared/User/GenderType.h"

namespace Engine
{
class Animator;
class RigidBody;
class SkinnedVisual;
}

namespace Game
{
class CharacterMotor;
class CharacterOnFootAnimationController;
class IKSolverRiding;
class PlayerBikeSkin;

struct PlayerCharacterSkinParams
{
    Game::NetworkType NetworkType = Game::NetworkType::Garage;
    /// None for a rider who is only looked at.
    Ref<BikePhysics> Physics;
    /// The model that is ridden, the present one first. It may come later than the rider, and may be none.
    Observable<Ref<PlayerBikeSkin>> BikeSkin;
    Ref<CharacterMotor> Motor;
    /// What the skin hangs on unless it is a ragdoll; on the bike it is where the bike's skin is.
    Ref<Transform> ViewAnchor;
};

/// The model of a rider of one gender. It begins on the bike; see docs/looks.md.
class PlayerCharacterSkin final : public WithParams<SkinBase, PlayerCharacterSkinParams>
{
    GAME_COMPONENT(PlayerCharacterSkin, PlayerCharacterSkinParams)

    using SkinParams = PlayerCharacterSkinParams;

    Game::GenderType GenderType() const { return _genderType; }
    /// Follows the body also while it is a ragdoll.
    Transform& CameraTarget() const { return *_cameraTarget; }
    Animator& CharacterAnimator() const { return *_characterAnimator; }
    /// The near model first.
    const std::vector<Ref<SkinnedVisual>>& Renderers() const { return _renderers; }

    /// Off a bike that has crashed the rider is a ragdoll, and off any other on foot.
    void SetOnBike(bool isOnBike);
    bool IsRagdoll() const { return _isRagdoll; }
    /// On: the skin leaves its anchor and falls from the pose and with the speed that it had. Off: it is back there.
    void SetRagdollEnabled(bool isEnabled);
    /// Every limb gets all of it. Each weighs about a kilogram, so it is near the m/s that the rider gains. Level speed
    /// that the rider has that way already counts towards it.
    void AddForceToRagdoll(Vector3 impulse);

protected:
    void OnCreated() override;
    void Init() override;
    void OnDestroyed() override;

private:
    void OnLateFrame() override;
    void OnFrame() override;
    void HangOnAnchor();
    void SetBodiesFree(bool isFree);
    void HoldBike();
    void Wear(Color jacket);

    Game::GenderType _genderType = Game::GenderType::Male;
    /// That of the own rider. Another player's matches his bike, so that each is known from afar.
    Color _jacket;
    std::vector<Ref<SkinnedVisual>> _renderers;
    Ref<Animator> _characterAnimator;
    Ref<Transform> _cameraTarget;
    Ref<CharacterOnFootAnimationController> _characterOnFootAnimationController;
    Ref<IKSolverRiding> _ikSolver;

    std::vector<Ref<RigidBody>> _ragdollBodies;
    Ref<PlayerBikeSkin> _bikeSkin;
    DisposableSlot _paint;
    /// Looks take no number from the shared generator.
    Random _random{1};
    /// As of the last frame: by the time a crash is told, it has changed the bike's.
    Vector3 _ridingVelocity;
    bool _isOnBike = true;
    bool _isRagdoll = false;
};
}
