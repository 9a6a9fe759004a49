#include "Client/Room/RemoteRiderView.h"

#include "Client/Room/ShapeBike.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Visuals/Visual.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"

namespace Game
{
DESCRIBE_TYPE(RemoteRiderView, Component, FIELD(_bike), FIELD(_nameTag), FIELD(_name), FIELD(_nameNear),
              FIELD(_nameFar), FIELD(_bikeFar));

namespace
{
/// The network player moves in physics steps and turns at each new pose; trailing it by this long hides both.
constexpr float TrailSeconds = 0.12f;
/// Metres. Nobody rides that far in the time it is trailed.
constexpr float LongestTrail = 20;
}

bool RemoteRiderView::IsShown() const
{
    return _bike->GetSceneObject().IsActive();
}

void RemoteRiderView::OnCreated()
{
    InitializableComponentBase::OnCreated();
    for (const Ref<Visual>& part : _bike->GetSceneObject().FindAllBelow<Visual>(Inactive::Include))
        part->MaxDistance = _bikeFar;
}

void RemoteRiderView::Init()
{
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
    const bool wasShown = IsShown();
    const bool isShown = player && player->SyncPosition().IsPlaced() &&
                         player->SyncActiveState().CurrentState().Value() == UserActiveState::InCity;
    _bike->GetSceneObject().SetActive(isShown);
    _nameTag->GetSceneObject().SetActive(isShown);
    if (!isShown)
        return;

    Follow(player->GetTransform(), !wasShown);
    _bike->Roll(Dot(player->SyncBykePhysicks().Velocity(), GetTransform().Forward()));
    TurnNameToCamera();
}

void RemoteRiderView::Follow(const Transform& target, bool jumps)
{
    Transform& own = GetTransform();
    const bool isFar = Distance(own.Position(), target.Position()) > LongestTrail;
    const float share = jumps || isFar ? 1 : 1 - std::exp(-Time::Delta() / TrailSeconds);
    own.SetPose(Lerp(own.Position(), target.Position(), share), Slerp(own.Rotation(), target.Rotation(), share));
}

void RemoteRiderView::TurnNameToCamera()
{
    const Camera* const camera = Camera::Main();
    if (!camera)
        return;
    const float distance = Distance(camera->GetTransform().Position(), _nameTag->Position());
    _nameTag->SetRotation(camera->GetTransform().Rotation());
    _nameTag->SetLocalScale(Vector3::One * std::clamp(distance, _nameNear, _nameFar) / _nameNear);
}
}
