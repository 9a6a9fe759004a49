#include "Client/CameraSystem/CameraDistanceCuller.h"

#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(CameraDistanceCuller, Component, FIELD(_anchor), FIELD(_visibilityCheckPeriodSec),
              FIELD(_visibilityThresholdUnits));

void CameraDistanceCuller::Init()
{
    const auto cull = [this] {
        const float distance = Distance(_anchor->Position(), InputParams().CameraTransform->Position());
        _anchor->GetSceneObject().SetActive(distance < _visibilityThresholdUnits);
    };
    Streams::Interval(_visibilityCheckPeriodSec).Subscribe(cull).AddTo(Disposables());
}
}
