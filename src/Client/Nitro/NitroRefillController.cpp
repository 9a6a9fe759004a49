/*
 * Turns points and finished missions into changes of the model's fuel. Stunts and dangerous
 * driving share the conversion in FuelFor and add to the tank, while a bike delivery sets its
 * level outright.
 */
#include "Client/Nitro/NitroRefillController.h"

#include "Client/Nitro/NitroRuntimeModel.h"
#include "Engine/Base/Math.h"
#include "WebContent/Content.h"
#include "WebContent/Records/CustomisationRecords.h"
#include "WebContent/Records/SideMissionRecords.h"
#include "WebContent/Records/StuntRecords.h"

namespace Game
{
int NitroRefillController::FuelFor(int points) const
{
    return Math::RoundToInt(_content.NitroSettings->NitroRespectConversionRate * static_cast<float>(points));
}

void NitroRefillController::OnStuntResult(int points, std::span<const std::string> completedStunts) const
{
    float bonus = 0;
    for (const std::string& code : completedStunts)
        if (const WebContent::Stunts* stunt = _content.Stunts.Find(code))
            bonus += stunt->NitroAdditionalRatio;
    // The shares are summed before they are applied: 20 fuel with stunts of 0.1 and 0.25 gives 20
    // * 1.35 = 27. Codes that the content does not know add nothing.
    _model.IncrementFuelAmount(Math::RoundToInt(static_cast<float>(FuelFor(points)) * (1 + bonus)));
}

void NitroRefillController::OnDangerousDriving(int points) const
{
    _model.IncrementFuelAmount(FuelFor(points));
}

void NitroRefillController::OnBikeDeliveryFinished() const
{
    const auto& settings = _content.BikeDeliveryMissionSettings;
    // The first record counts; without one the tank stays as it is.
    if (settings.begin() != settings.end())
        _model.SetFuelAmount((*settings.begin()).MissionFinishNitroLevel);
}
}
