#pragma once

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/PlayerWorld.h"
#include "Engine/Animation/AnimatorController.h"

namespace Game
{
class BikeCompositeSettings;
class CameraFollowTarget;
class PlayerBikeSkin;
class PlayerBikeView;
class WheelSkid;
struct BikeKind;
struct BikeSkillSums;
template <class Kind>
class IPlayerViewSkinFactory;

struct PlayerBikeParams
{
    PlayerObjectParams Owner;
    /// Without one the bike is not seen.
    Ref<IPlayerViewSkinFactory<BikeKind>> ViewSkinFactory;
};

/// The root of a bike's template. By its network type it is ridden by this device's physics, follows another player or
/// stands in a garage. It reads no input itself. What goes into its `Disposables()` ends when it is put away.
class PlayerBike final : public InitializableComponent<PlayerBikeParams>
{
    GAME_COMPONENT(PlayerBike, PlayerBikeParams)

    PlayerBike();
    ~PlayerBike() override;

    int Id() const { return InputParams().Owner.BikeID; }
    NetworkType GetNetworkType() const { return InputParams().Owner.NetworkType; }
    /// None for a bike that is only on show.
    Ref<IPlayer> Player() const { return InputParams().Owner.Player; }
    /// Exists from the first `Init` on, and is another after each. After `Dispose` it still gives its last readings.
    BikePhysics& Physics() const { return *Ref(_physics.get()); }
    PlayerBikeView& View() const { return *_view; }
    const ReadOnlyProperty<Ref<PlayerBikeSkin>>& BikeSkin() const;
    /// The rider's parent. It lies where the bike's skin does, and lifts with it in a wheelie.
    Transform& CharacterAnchor() const { return *_characterAnchor; }
    CameraFollowTarget& GetCameraFollowTarget() const { return *_cameraFollowTarget; }

    /// The settings without upgrades; a template has them too.
    BikeSettings BaseSettings() const;
    /// The figures that the garage shows, with these upgrades.
    BikeSpecs SpecsWith(const BikeSkillSums& upgrades) const;
    /// The settings with the user's upgrades.
    std::unique_ptr<BikeCompositeSettings> CreateBikeCompositeSettings() const;

    // These go on to the view.
    void SetStuntButton(int stuntButton) const;
    void InterruptStunt() const;
    void OverrideClips(const ClipsByName& clips) const;
    void ShowEmoticon(const std::string& emoticonAddress) const;

protected:
    void Init() override;

private:
    void CreatePhysics();

    BikeParts _parts;
    Ref<PlayerBikeView> _view;
    Ref<WheelSkid> _wheelSkid;
    Ref<Transform> _characterAnchor;
    Ref<CameraFollowTarget> _cameraFollowTarget;

    std::unique_ptr<BikeCompositeSettings> _bikeSettings;
    std::unique_ptr<BikePhysics> _physics;
};

/// A flag of whichever bike the player has: `FollowBike(player, &BikePhysics::IsBraking)`. Silent without a bike.
Observable<bool> FollowBike(const IPlayer& player, const ReadOnlyProperty<bool>& (BikePhysics::*flag)() const);
}
