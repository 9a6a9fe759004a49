/*
 * Holds the behaviour that marks share: tracking, selection, presence, zoom level and the distance
 * counter. State sits in reactive values, and Init ties each of them to a tween or look, so that
 * setters only change a value and the subscriptions show it. The looks are found first because
 * everything after needs them. At disposal the values go back to their defaults. Derived marks
 * supply type, place, code and activity, and call this Init from their own.
 */
#include "Client/UI/Map/MapMarkBase.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/UI/Localization/LocalizationHelper.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Map/MapMarkLooks.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Shared/User/IMapActivity.h"

namespace Game
{
namespace
{
constexpr float LargeIconScale = 1.5f;
}

void MapMarkBase::Init()
{
    _looks = GetSceneObject().Find<MapMarkLooks>();
    AtDispose([this] { Reset(); });
    const Ref<MarkerPointTracker> tracker = Surface().Tracker;
    // The flag is set before the hook and the pulse, which read it. Only the HUD map pulses, and
    // the tween is restarted only when that changes, so a new code that still matches does not
    // interrupt it.
    const auto onTracked = [this](const std::optional<std::string>& code) {
        _isTracked.SetValue(Matches(code));
        OnTrackedPointChanged();
        const bool pulses = IsTracked() && Surface().Type == MapType::HUDMap;
        if (pulses != _pulse.IsActive())
            _pulse = pulses ? RestartAsDisposable(_looks->PulseTween) : Disposable();
    };
    // Without a tracker the callback runs once with no code: the mark counts as untracked, and the
    // hook is still called.
    if (tracker)
        tracker->TrackedPointCode().Subscribe(onTracked).AddTo(Disposables());
    else
        onTracked(std::nullopt);

    _looks->SurfaceLooks.Show(Surface().Type);
    Follow(_selected, _looks->SelectedTween, _looks->UnselectedTween);
    Follow(_bounded, _looks->InBoundTween, _looks->OutBoundTween);
    Follow(_isCounterVisible, _looks->VisibleCounterTween, _looks->NotVisibleCounterTween);
    _presence.Subscribe([this](Presence presence) { ShowPresence(presence); }).AddTo(Disposables());
    _zoomLevel.Subscribe([this](ZoomLevels level) { _looks->ZoomLevelsMap.Show(level); }).AddTo(Disposables());
    // The size is chosen once here and does not follow a later change of the tracker's setting.
    if (_looks->TweensAnchor)
        _looks->TweensAnchor->SetLocalScale(Vector3::One *
                                            (tracker && tracker->IsLargeIconUsed.Value() ? LargeIconScale : 1));
}

// Puts back the values that the next use starts from: untracked, unselected, opaque, with the
// counter hidden and the zoom level at `Lower`.
void MapMarkBase::Reset()
{
    ++_use;
    _isTracked.SetValue(false);
    _pulse.Clear();
    _selected.SetValue(false);
    _bounded.SetValue(false);
    _isCounterVisible.SetValue(false);
    _presence.SetValue(Presence::Opaque);
    _zoomLevel.SetValue(ZoomLevels::Lower);
}

void MapMarkBase::Follow(const Observable<bool>& flag, Ref<TweenAnimation> on, Ref<TweenAnimation> off)
{
    flag.Subscribe([on, off](bool isOn) { RestartEither(isOn, on, off); }).AddTo(Disposables());
}

void MapMarkBase::FollowActiveMission(Ref<TweenAnimation> busy, Ref<TweenAnimation> free)
{
    // Where the surface knows of no missions, the mark takes the look of a free player once and
    // keeps it.
    if (Surface().Missions)
        Follow(Surface().Missions->HasActiveMissionReactive(), busy, free);
    else
        RestartSafe(free);
}

void MapMarkBase::ShowPresence(Presence presence) const
{
    // Hidden has a tween of its own; the other two states are a pair, of which one is played.
    if (presence == Presence::Hidden)
        RestartSafe(_looks->HideTween);
    else
        RestartEither(presence == Presence::Faded, _looks->TransparentTween, _looks->NotTransparentTween);
}

bool MapMarkBase::Matches(const std::optional<std::string>& trackedCode) const
{
    // An activity's ID goes before the mark's own code, which counts only for marks without an
    // activity. No tracked code matches nothing.
    return trackedCode && *trackedCode == (Activity() ? Activity()->ID() : Code());
}

bool MapMarkBase::IsToScale() const
{
    return Type() == MapMarkType::NavigationPath || Type() == MapMarkType::StuntZoneMission;
}

bool MapMarkBase::IsMission() const
{
    using enum MapMarkType;
    return Type() == DeliveryMission || Type() == FollowMission || Type() == StuntMission || Type() == StuntZoneMission;
}

Observable<> MapMarkBase::Clicked() const
{
    // A mark without a button gives an empty stream, so callers can subscribe without asking
    // first.
    return _looks->Button ? _looks->Button->Clicked() : Observable<>();
}

void MapMarkBase::SetDirection(Vector2 direction) const
{
    // A zero vector has no angle, so the last direction is kept.
    if (_looks->DirectionTransform && direction != Vector2::Zero)
        _looks->DirectionTransform->SetLocalRotation(Quaternion::FromEuler(0, 0, SignedAngle(Vector2::Up, direction)));
}

int MapMarkBase::DistanceToTarget() const
{
    // Rounded up, so 12.3 metres read as 13. Without a player the distance is 0.
    return Surface().Player ? Math::CeilToInt(Distance(Surface().Player->WorldPosition(), Position())) : 0;
}

void MapMarkBase::VisibleCounterLabel(bool isVisible)
{
    _isCounterVisible.SetValue(isVisible);
    // The text is written only by this call and only when showing, so a caller repeats it to keep
    // the distance current.
    if (const auto units = LocalizationSystem::LocalizationHelper(); isVisible && _looks->CounterLabel && units)
        _looks->CounterLabel->SetText(std::to_string(DistanceToTarget()) +
                                      units->GetDistanceMetersUIPostfixLocalized());
}

void MapMarkBase::ChangeTransparentState(bool isTransparent)
{
    // Either value replaces `Hidden` too, so a hidden mark comes back into view through this call.
    _presence.SetValue(isTransparent ? Presence::Faded : Presence::Opaque);
}

void MapMarkBase::UpdateVisual()
{
    // Sets the rotation in the world, not the local one, so these parts stay upright however the
    // map above them is turned.
    for (const Ref<Transform>& part : _looks->BoundedTransforms)
        part->SetRotation(Quaternion());
}
}
