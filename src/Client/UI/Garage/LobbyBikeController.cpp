/*
 * Turns the bike model in the lobby and repaints its skin. The angle is changed at once by Drag
 * and SetAngle, or over time by Align, and one timer keeps them apart: the first two cancel a turn
 * that is still running. Align finds its target through anchors set on the component, while the
 * bike and its skin come from the spawner in the parameters.
 */
#include "Client/UI/Garage/LobbyBikeController.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/PlayerBikeView.h"
#include "Client/Player/Bike/Skin/PlayerBikeLobbySkin.h"
#include "Client/Player/LobbyBikeSpawner.h"
#include "Client/Tools/Timer.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
DESCRIBE_TYPE(LobbyBikeController, Component, FIELD(_alignments), FIELD(_customizationColorAlignments),
              FIELD(_customizationFlagAnchor), FIELD(_customizationNitroAnchor), FIELD(_alignmentDurationSec),
              FIELD(_alignmentCurve), FIELD(_timer));

void LobbyBikeController::Init()
{
    _timer->Init({}).AddTo(Disposables());
}

Ref<PlayerBikeLobbySkin> LobbyBikeController::BikeLobbySkin() const
{
    return InputParams().Spawner ? InputParams().Spawner->Skin().As<PlayerBikeLobbySkin>() : nullptr;
}

// Unlike BikeLobbySkin, this needs a spawner in the parameters.
Observable<> LobbyBikeController::BikeChanged() const
{
    return InputParams().Spawner->Bike().AsUnit();
}

void LobbyBikeController::ShowEquippedLooks() const
{
    if (const Ref<PlayerBikeLobbySkin> skin = BikeLobbySkin())
    {
        // The bike is read without a test of its own, so this relies on a skin being there only
        // together with its bike.
        InputParams().Spawner->Bike().Value()->View().UpdateSkinCustomization(*skin);
        skin->UpdateNitroIntensity(false);
    }
}

void LobbyBikeController::Drag(float pixels)
{
    // Cancelled first, or the next step of a running turn would overwrite what the player dragged.
    _timer->Cancel();
    InputParams().LobbyBikeModel->Drag(pixels);
}

void LobbyBikeController::SetAngle(float degrees)
{
    _timer->Cancel();
    InputParams().LobbyBikeModel->YRotation.SetValue(degrees);
}

Quaternion LobbyBikeController::Rotation() const
{
    return Quaternion::FromEuler(0, InputParams().LobbyBikeModel->YRotation.Value(), 0);
}

// The argument matters only for upgrades and colours. An unknown key gives null, which Align takes
// as no turn.
Ref<Transform> LobbyBikeController::AnchorFor(AlignmentContextType contextType, std::string_view argument) const
{
    const auto find = [argument](const OrderedMap<std::string, Ref<Transform>>& anchors) {
        const Ref<Transform>* anchor = anchors.Find(std::string(argument));
        return anchor ? *anchor : nullptr;
    };
    switch (contextType)
    {
    case AlignmentContextType::Upgrade: return find(_alignments);
    case AlignmentContextType::CustomizationColor: return find(_customizationColorAlignments);
    case AlignmentContextType::CustomizationFlag: return _customizationFlagAnchor;
    case AlignmentContextType::CustomizationNitro: return _customizationNitroAnchor;
    }
    return nullptr;
}

Observable<> LobbyBikeController::Align(AlignmentContextType contextType, std::string_view argument)
{
    const Ref<Transform> anchor = AnchorFor(contextType, argument);
    // Without an anchor the stream completes at once, so a caller that waits for the turn can go
    // on.
    return anchor ? Align(anchor->Rotation()) : Streams::Return();
}

Observable<> LobbyBikeController::Align(Quaternion rotation)
{
    // The start is captured once, so each step blends from the same angle: from 0 to 90 degrees, a
    // share of 0.5 gives 45. The share is clamped, so a curve that rises above 1 does not carry
    // the bike past its target. Only the turn about Y is kept.
    return _timer->Fire(_alignmentDurationSec, [this, start = Rotation(), rotation](float ratio) {
        const float share = Math::Clamp01(_alignmentCurve.Evaluate(ratio));
        InputParams().LobbyBikeModel->YRotation.SetValue(Slerp(start, rotation, share).ToEuler().Y);
    });
}

// The turn back takes the usual duration, while the slots are deselected at once.
void LobbyBikeController::Reset()
{
    Align(_initialRotation);
    if (const Ref<PlayerBikeLobbySkin> skin = BikeLobbySkin())
        skin->DeselectSlots();
}
}
