#include "Client/CameraSystem/CameraFieldOfViewHandler.h"

#include "Client/CameraSystem/CameraSettings.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"

namespace Game
{
DESCRIBE_TYPE(CameraFieldOfViewHandler, Component, FIELD(_fovSettings), FIELD(_smoothTime));

void CameraFieldOfViewHandler::Init()
{
    _isOverridden = false;
    Streams::EveryLateFrame().Subscribe([this] { FollowSpeed(); }).AddTo(Disposables());
}

float CameraFieldOfViewHandler::CurrentFOV() const
{
    return InputParams().Camera->FieldOfView;
}

bool CameraFieldOfViewHandler::IsSpeedBasedFovChangeAllowed() const
{
    const Ref<PlayerBike> bike = InputParams().Player->Bike().Value();
    return bike && bike->Physics().IsAllWheelsGrounded().Value() && !_isOverridden;
}

void CameraFieldOfViewHandler::OverrideFOV(float degrees)
{
    _isOverridden = true;
    InputParams().Camera->FieldOfView = degrees;
}

void CameraFieldOfViewHandler::FollowSpeed()
{
    if (!IsSpeedBasedFovChangeAllowed())
        return;
    const float speed = InputParams().Player->Bike().Value()->Physics().SpeedKilometersPerHour();
    InputParams().Camera->FieldOfView = Math::SmoothDamp(CurrentFOV(), _fovSettings->FieldOfViewAt(speed),
                                                         _smoothDampVelocity, _smoothTime, Time::Delta());
}
}
