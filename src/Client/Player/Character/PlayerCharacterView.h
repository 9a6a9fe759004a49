#pragma once

#include "Client/Player/Bike/PlayerViewBase.h"
#include "Client/Player/Character/PlayerCharacterSkin.h"

namespace Game
{
class PlayerBike;

struct CharacterKind
{
    using Skin = PlayerCharacterSkin;
    using SkinParams = PlayerCharacterSkinParams;

    struct ViewParams
    {
        PlayerObjectParams Owner;
        Ref<IPlayerViewSkinFactory<CharacterKind>> ViewSkinFactory;
        Ref<PlayerBike> Bike;
        Ref<CharacterMotor> Motor;
    };
};

/// Another player's as the room has heard it, else that of the user's profile; male where neither is known. A rider who
/// is no player's has the other, so that users tell him from their own.
GenderType GenderOf(const PlayerObjectParams& rider);

/// Shows the rider with a skin of its gender, and tells the room the own rider's.
class PlayerCharacterView final : public PlayerViewBase<CharacterKind>
{
    GAME_COMPONENT(PlayerCharacterView, CharacterKind::ViewParams)

    /// It holds for later skins too.
    void SetOnBike(bool isOnBike);
    void AddForceToRagdoll(Vector3 impulse) const;

protected:
    void Init() override;

private:
    PlayerCharacterSkinParams GetSkinParams() override;
    void OnSkinChanged(PlayerCharacterSkin& skin) override;
    /// A ragdoll leaves the view, and is not animated.
    bool IsSkinStateNotValid() const override { return _onBike && PlayerViewCore::IsSkinStateNotValid(); }
    void OnNeedToEnableSkin(bool isNeeded) override;

    void FollowGender();
    void OnGenderHeard();

    bool _onBike = true;
    /// What the present skin was asked for with.
    GenderType _gender = GenderType::Male;
};
}
