#include "Client/Missions/GpsArrow.h"

#include "Client/Missions/IMission.h"
#include "Client/Missions/MarkerPointTracker.h"

namespace Game
{
DESCRIBE_TYPE(GpsArrow, Component, FIELD(_arrow), FIELD(_tilt));

void GpsArrow::Init()
{
    InputParams()
        .MarkerPointTracker->GpsTarget()
        .Subscribe([this](const MarkerPointTracker::Target& target) { SetTargetObject(target); })
        .AddTo(Disposables());
    AtDispose([this] { SetTargetObject(nullptr); });
}

void GpsArrow::SetTargetObject(std::shared_ptr<const IGpsArrowTarget> target)
{
    _target = std::move(target);
    _arrow->GetSceneObject().SetActive(_target != nullptr);
    OnFrame();
}

void GpsArrow::OnFrame()
{
    if (!_target)
        return;
    const Quaternion towards = Quaternion::LookRotation(_target->GpsArrowTargetPosition() - _arrow->Position());
    _arrow->SetRotation(Quaternion::FromAngleAxis(-_tilt, GetTransform().Right()) * towards);
}
}
