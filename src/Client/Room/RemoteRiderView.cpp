/*
 * Draws one remote player by trailing the pose that the network gives. Each late frame decides
 * whether the rider is shown, moves the bike a share of the way to its target, and then sizes,
 * turns and fades the name for the main camera. `NameSeenBy` reports where the name is on the
 * screen, and `SetNameCovered` takes back the verdict, which `PlaceName` turns into a gradual
 * fade.
 */
#include "Client/Room/RemoteRiderView.h"

#include "Client/Room/ShapeBike.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Rendering/Camera.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"

namespace Game
{
DESCRIBE_TYPE(RemoteRiderView, Component, FIELD(_bike), FIELD(_nameTag), FIELD(_name), FIELD(_nameFade),
              FIELD(_nameShrinks), FIELD(_smallestName), FIELD(_nameFades), FIELD(_groundLayers));

namespace
{
/// The network player moves in physics steps and turns at each new pose; trailing it by this long hides both.
constexpr float TrailSeconds = 0.12f;
/// Metres. Nobody rides that far in the time it is trailed.
constexpr float LongestTrail = 20;
/// Metres. Ground that is higher above a rider is a roof.
constexpr float DeepestSinking = 1.2f;
constexpr float NameFadeSeconds = 0.25f;
}

bool RemoteRiderView::IsShown() const
{
    return _bike->GetSceneObject().IsActive();
}

std::optional<RemoteRiderView::NamePlace> RemoteRiderView::NameSeenBy(const Camera& camera) const
{
    if (!IsShown())
        return std::nullopt;
    const Transform& text = _name->GetTransform();
    const Vector3 middle = Vector3::FromXY(_name->GetRect().LocalRect().Center());
    const Vector3 half = Vector3{_name->ContentWidth(), _name->FontSize(), 0} / 2;
    const Vector3 low = camera.WorldToScreen(text.PointToWorld(middle - half));
    const Vector3 high = camera.WorldToScreen(text.PointToWorld(middle + half));
    // A point level with the camera or behind it has no usable place on the screen.
    if (low.Z <= 0)
        return std::nullopt;
    return NamePlace{Rect::FromMinMax(low.XY(), high.XY()), low.Z};
}

void RemoteRiderView::Init()
{
    SetShown(false);
    // Starts from nothing, so that a name fades in instead of popping up.
    _nameClearness = 0;
    InputParams()
        .Player->PlayerCustomization()
        .CustomizationParams()
        .Username()
        .Subscribe([this](const std::string& name) {
            _name->SetPlainText(name);
            _bike->PaintFor(name);
        })
        .AddTo(Disposables());
}

void RemoteRiderView::OnLateFrame()
{
    const Ref<NetworkPlayer> player = InputParams().Player;
    // Read before `SetShown` changes it: a rider who has just appeared must jump to the target,
    // not glide there from an old place.
    const bool wasShown = IsShown();
    const bool isShown = player && player->SyncPosition().IsPlaced() &&
                         player->SyncActiveState().CurrentState().Value() == UserActiveState::InCity;
    SetShown(isShown);
    if (!isShown)
        return;

    Follow(*player, !wasShown);
    PlaceName();
}

void RemoteRiderView::SetShown(bool isShown)
{
    _bike->GetSceneObject().SetActive(isShown);
    _nameTag->GetSceneObject().SetActive(isShown);
}

void RemoteRiderView::Follow(const NetworkPlayer& player, bool jumps)
{
    Transform& own = GetTransform();
    const Transform& target = player.GetTransform();
    const Vector3 before = own.Position();
    const bool isFar = Distance(before, target.Position()) > LongestTrail;
    // The exponential makes the trailing independent of the frame rate. A frame of 1/60 s covers
    // about 13% of the gap and one of 1/30 s about 24%, the same as two of the shorter ones. A
    // share of 1 lands on the target at once, and the angles below use the same share.
    const float share = jumps || isFar ? 1 : 1 - std::exp(-Time::Delta() / TrailSeconds);
    own.SetPose(AboveGround(Lerp(before, target.Position(), share)), Slerp(own.Rotation(), target.Rotation(), share));

    _steerAngle = Math::Lerp(_steerAngle, player.SyncBykePhysicks().SteerAngle(), share);
    _liftAngle = Math::Lerp(_liftAngle, player.SyncBykePhysicks().VisualWheeleeAngle(), share);
    _bike->Steer(_steerAngle);
    _bike->Lift(_liftAngle);
    // Only the part of the step along the bike's heading counts; it is negative when the bike
    // moves backwards.
    _bike->Roll(Dot(own.Position() - before, own.Forward()));
}

/// A bike's origin sinks with its suspension, and the straight way between two poses cuts through a ramp's crest.
Vector3 RemoteRiderView::AboveGround(Vector3 position) const
{
    // The ray ends at the position itself, so it finds only ground that lies above the bike's
    // origin, up to 1.2 m. Ground further down is not hit, and a bike in the air stays there.
    const std::optional<CastHit> ground = Physics::CastRay({position + Vector3::Up * DeepestSinking, Vector3::Down},
                                                           DeepestSinking, {.Layers = _groundLayers});
    return ground ? ground->Point : position;
}

void RemoteRiderView::PlaceName()
{
    const Camera* const camera = Camera::Main();
    if (!camera)
        return;
    const Transform& eye = camera->GetTransform();
    const float distance = Distance(eye.Position(), _nameTag->Position());
    // Growing with the depth undoes the perspective.
    const float depth = std::max(Dot(_nameTag->Position() - eye.Position(), eye.Forward()), 0.0f);
    // With the default range of 6 to 60 m, a name 33 m away is halfway and gets 0.85 of its size.
    const float size = Math::Lerp(1, _smallestName, Math::InverseLerp(_nameShrinks.X, _nameShrinks.Y, distance));
    _nameTag->SetRotation(eye.Rotation());
    _nameTag->SetLocalScale(Vector3::One * depth * size);
    // A full fade takes a quarter of a second, so a name that is covered for a single frame hardly
    // flickers.
    _nameClearness = Math::MoveTowards(_nameClearness, _isNameCovered ? 0 : 1, Time::Delta() / NameFadeSeconds);
    _nameFade->SetAlpha(_nameClearness * (1 - Math::InverseLerp(_nameFades.X, _nameFades.Y, distance)));
}
}
