/*
 * Gives a view its skin when the viewer is near and takes it back when not. Outside a garage a
 * frame first drops a skin that was moved away from below the view, then checks the distance if
 * that is due, and last updates the picture. A skin can leave through `ReturnSkin` or by being
 * disposed elsewhere, and in both cases `_shownSkin` is emptied before none is published.
 */
#include "Client/Player/Bike/PlayerViewBase.h"

#include "Client/Player/Bike/FadeController.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Skin/BikeAnimationController.h"
#include "Client/Player/Bike/Skin/SkinBase.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"

namespace Game
{
DESCRIBE_DERIVED(PlayerViewCore, Component, FIELD(_disposeCellDistance), FIELD(_disableCellDistance),
                 FIELD(_tickIntervalSeconds), FIELD(_tickIntervalSecondsScatter));

void PlayerViewCore::Init()
{
    const bool isRemote = Owner().NetworkType == NetworkType::Remote;
    // With the defaults a remote view is checked every 1 to 1.5 seconds. For the others 0 makes
    // the check due in each frame.
    _checkSeconds = isRemote ? _tickIntervalSeconds + Random::Shared().Range(0.0f, _tickIntervalSecondsScatter) : 0;
    _nextCheckTime = 0;
    _clipOverrides = {};
    AtDispose([this] { HideVisual(); });
    if (Owner().NetworkType == NetworkType::Garage)
        ShowVisual();
}

void PlayerViewCore::OnFrame()
{
    if (Owner().NetworkType != NetworkType::Garage)
    {
        // This goes first, so a check due in the same frame already finds the skin gone and can
        // ask for another.
        if (IsSkinStateNotValid())
            HideVisual();
        // Without a camera the distance is measured from the player, so a view without a player is
        // not checked at all.
        if (Owner().Player && Time::Now() >= _nextCheckTime)
            UpdateVisibility();
    }
    UpdateVisual();
}

void PlayerViewCore::UpdateVisibility()
{
    _nextCheckTime = Time::Now() + _checkSeconds;
    if (!IsNearViewer(_disposeCellDistance))
        HideVisual();
    else if (!IsShowing())
        ShowVisual();
    else
        OnNeedToEnableSkin(IsNearViewer(_disableCellDistance));
}

bool PlayerViewCore::IsNearViewer(int cells) const
{
    const PlayerObjectParams& owner = Owner();
    const bool isWatched = owner.NetworkType == NetworkType::Remote && owner.World.Camera;
    const Vector3 viewer = isWatched ? owner.World.Camera->Position() : owner.Player->WorldPosition();
    return !FadeController::NeedHideView(viewer, GetTransform().Position(), owner.World.SpacialMap, cells);
}

bool PlayerViewCore::IsSkinStateNotValid() const
{
    return _shownSkin && !_shownSkin->GetSceneObject().IsBelow(GetSceneObject());
}

void PlayerViewCore::OnNeedToEnableSkin(bool isNeeded)
{
    if (const auto animation = GetBikeAnimationController(); animation && animation->IsActive() != isNeeded)
        animation->SetAnimatorActive(isNeeded);
}

void PlayerViewCore::ShowVisual()
{
    // Checks go on while a skin is loading, and without this test each would start the load anew.
    if (!_skinLoad.IsActive())
        _skinLoad = InitView();
}

void PlayerViewCore::HideVisual()
{
    // The load is called off first, or it could still deliver a skin after the present one was
    // returned.
    _skinLoad.Clear();
    ReturnSkin();
}

void PlayerViewCore::TakeSkin(SkinBase& skin)
{
    ReturnSkin();
    skin.GetSceneObject().SetParent(&GetSceneObject(), Keep::LocalPlacement);
    skin.GetTransform().SetLocalPose(Vector3::Zero, Quaternion());
    skin.ShowVisual();
    _shownSkin = &skin;
    // Whoever else disposes it gives it to its pool, and from there to another view.
    Disposable::FromAction([self = Ref(this), given = _shownSkin] {
        // The comparison leaves a later skin alone if an earlier one is disposed late.
        if (self && self->_shownSkin == given)
            self->PublishSkin(self->_shownSkin = nullptr);
    }).AddTo(skin.Disposables());
    if (const auto animation = GetBikeAnimationController(); animation && !_clipOverrides.IsEmpty())
        animation->OverrideClips(_clipOverrides);
    PublishSkin(&skin);
}

void PlayerViewCore::ReturnSkin()
{
    // Emptied before the skin is disposed, so that the action which `TakeSkin` left in it finds
    // nothing to do and none is published only once.
    const Ref<SkinBase> skin = std::exchange(_shownSkin, nullptr);
    if (!skin)
        return;
    PublishSkin(nullptr);
    DisposeSkin(*skin);
}

Ref<BikeAnimationController> PlayerViewCore::GetBikeAnimationController() const
{
    return _shownSkin ? &_shownSkin->GetBikeAnimationController() : nullptr;
}

void PlayerViewCore::SetStuntButton(int stuntButton) const
{
    if (const auto animation = GetBikeAnimationController())
        animation->SetStuntButton(stuntButton);
}

void PlayerViewCore::InterruptStunt() const
{
    if (const auto animation = GetBikeAnimationController())
        animation->InterruptStunt();
}

void PlayerViewCore::OverrideClips(const ClipsByName& clips)
{
    // Merged by name into the kept list for later skins; the present skin needs only the new
    // clips.
    for (const auto& [name, clip] : clips)
        _clipOverrides.Set(name, clip);
    if (const auto animation = GetBikeAnimationController())
        animation->OverrideClips(clips);
}
}
