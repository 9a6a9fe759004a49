/*
 * Eases a scene transform from where it stands to a slot's anchor, or to the pose stored in Init
 * when the slot has none. The slot form of Align and Reset both end in the pose form, which gives
 * the timer a callback that sets the pose.
 */
#include "Client/UI/Garage/LobbyCameraController.h"

#include "Client/Tools/Timer.h"
#include "Engine/Base/Math.h"

namespace Game
{
DESCRIBE_TYPE(LobbyCameraController, Component, FIELD(_cameraAnchor), FIELD(_alignments), FIELD(_alignmentDurationSec),
              FIELD(_alignmentCurve), FIELD(_timer));

void LobbyCameraController::Init()
{
    _initialPosition = _cameraAnchor->Position();
    _initialRotation = _cameraAnchor->Rotation();
    _timer->Init({}).AddTo(Disposables());
    AtDispose([this] { _cameraAnchor->SetPose(_initialPosition, _initialRotation); });
}

Ref<Transform> LobbyCameraController::AnchorFor(std::string_view slotCode) const
{
    const Ref<Transform>* anchor = _alignments.Find(std::string(slotCode));
    return anchor ? *anchor : nullptr;
}

Observable<> LobbyCameraController::Align(std::string_view slotCode)
{
    const Ref<Transform> anchor = AnchorFor(slotCode);
    return anchor ? Align(anchor->Position(), anchor->Rotation()) : Align(_initialPosition, _initialRotation);
}

Observable<> LobbyCameraController::Align(Vector3 position, Quaternion rotation)
{
    // The start is taken before the timer runs, so a move begun halfway through another sets out
    // from the pose reached.
    const Vector3 startPosition = _cameraAnchor->Position();
    const Quaternion startRotation = _cameraAnchor->Rotation();
    return _timer->Fire(_alignmentDurationSec, [=, this](float ratio) {
        // The clamp holds a curve that overshoots at the target: 1.1 becomes 1.
        const float share = Math::Clamp01(_alignmentCurve.Evaluate(ratio));
        _cameraAnchor->SetPose(Lerp(startPosition, position, share), Slerp(startRotation, rotation, share));
    });
}
}
