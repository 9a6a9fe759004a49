/*
 * Writes the bike's physics to a single label on every late frame, as a block of eight lines. All
 * values are read afresh from the physics it was initialised with, and nothing is kept between
 * frames.
 */
#include "Client/UI/BikeControls/BikeMonitor.h"

#include "Client/Player/Bike/Physics/LocalBikePhysics.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_ENUM(AccelerationState, EngineBraking, Accelerating, Braking)
DESCRIBE_TYPE(BikeMonitor, Component, FIELD(_readings));

void BikeMonitor::OnLateFrame()
{
    // Friction and suspension come as fractions and are shown as percentages: 0.25 reads 25.
    constexpr float Percent = 100;
    // Gives null both for no bike and for physics of another kind; the label then keeps its last
    // text.
    const auto* bike = dynamic_cast<const LocalBikePhysics*>(InputParams().Get());
    if (!bike)
        return;
    const BikeWheelPhysics& front = bike->FrontWheel();
    const BikeWheelPhysics& rear = bike->RearWheel();
    // The order here is the order on screen, and each entry must stay a single piece of text, as
    // the join puts line breaks only between entries.
    const std::string lines[] = {
        Format("State: {0}", EnumText(bike->AccelerationState())),
        Format("km/h: {0:F0}, m/s: {1:F0}", bike->SpeedKilometersPerHour(), bike->SpeedMetersPerSecond()),
        bike->Transmission().ToMonitorString(),
        Format("Steer: {0:F0}, Lean: {1:F0}", bike->SteerAngle(), bike->LeanAngle()),
        Format("Wheels RPM; Front: {0:F0}, Rear: {1:F0}", front.Rpm(), rear.Rpm()),
        Format("Friction; Forward: {0:F0}, Steer: {1:F0}", bike->SlopeFrictionPercent() * Percent,
               bike->SteerFrictionPercent() * Percent),
        Format("Suspension Extension; F: {0:F0}, R: {1:F0}", front.SuspensionExtensionPercent() * Percent,
               rear.SuspensionExtensionPercent() * Percent),
        Format("Engine RPM: {0:F0}", bike->Transmission().EngineRpm()),
    };
    _readings->SetText(Text::Join(lines, "\n"));
}
}
