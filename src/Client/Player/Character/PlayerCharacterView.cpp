#include "Client/Player/Character/PlayerCharacterView.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/PlayerSync.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(PlayerCharacterView, PlayerViewCore);

GenderType GenderOf(const PlayerObjectParams& rider)
{
    if (rider.NetworkType != NetworkType::Remote)
    {
        const bool isUserMale =
            !rider.World.User || rider.World.User->ProfileSettings().GetCurrentGender() == GenderType::Male;
        return isUserMale == static_cast<bool>(rider.Player) ? GenderType::Male : GenderType::Female;
    }
    const Ref<NetworkPlayer> other = rider.Player ? rider.Player->GetNetworkPlayer().Value() : nullptr;
    return !other || other->SyncPlayerGender().IsMale() ? GenderType::Male : GenderType::Female;
}

void PlayerCharacterView::Init()
{
    _onBike = true;
    PlayerViewCore::Init();
    FollowGender();
}

void PlayerCharacterView::FollowGender()
{
    const PlayerObjectParams& owner = Owner();
    if (!owner.Player)
        return;
    if (owner.NetworkType == NetworkType::Remote)
    {
        const auto changed = [](NetworkPlayer& other) { return other.SyncPlayerGender().Changed(); };
        PlayerSync::ApplyNowAndOnChange(*owner.Player, changed, [this](NetworkPlayer&) {
            OnGenderHeard();
        }).AddTo(Disposables());
    }
    else if (owner.NetworkType == NetworkType::Local && owner.World.User)
    {
        const Observable<> changed = owner.World.User->ProfileSettings().Gender().AsUnit();
        const auto publish = [this](NetworkPlayer& own) {
            own.SyncPlayerGender().UpdatePlayerGender(GenderOf(Owner()) == GenderType::Male);
        };
        PlayerSync::PublishOnChange(*owner.Player, changed, publish).AddTo(Disposables());
        changed.Subscribe([this] { OnGenderHeard(); }).AddTo(Disposables());
    }
}

// The room repeats a gender for every newcomer, which must not make the rider get on anew.
void PlayerCharacterView::OnGenderHeard()
{
    if (_onBike && IsShowing() && GenderOf(Owner()) != _gender)
        ShowVisual();
}

PlayerCharacterSkinParams PlayerCharacterView::GetSkinParams()
{
    const Params& given = InputParams();
    return {.NetworkType = given.Owner.NetworkType,
            .Physics = &given.Bike->Physics(),
            .BikeSkin = given.Bike->BikeSkin(),
            .Motor = given.Motor,
            .ViewAnchor = &GetTransform()};
}

void PlayerCharacterView::OnSkinChanged(PlayerCharacterSkin& skin)
{
    _gender = GenderOf(Owner());
    if (!_onBike) // a skin begins on the bike
        skin.SetOnBike(false);
}

void PlayerCharacterView::SetOnBike(bool isOnBike)
{
    _onBike = isOnBike;
    if (IsShowing())
        Skin().Value()->SetOnBike(isOnBike);
    OnGenderHeard(); // of a rider who has been thrown off meanwhile
}

void PlayerCharacterView::AddForceToRagdoll(Vector3 impulse) const
{
    if (IsShowing())
        Skin().Value()->AddForceToRagdoll(impulse);
}

void PlayerCharacterView::OnNeedToEnableSkin(bool isNeeded)
{
    if (_onBike)
        PlayerViewCore::OnNeedToEnableSkin(isNeeded);
}
}
