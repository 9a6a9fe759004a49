#pragma once

#include "Client/Player/Bike/BikeControlsTypes.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
enum class StuntTypes
{
    None,
    Stance,
};
DESCRIBE_ENUM(StuntTypes, None, Stance)

/// Which of a rider's limbs stay on the bike. `{}` is all of them.
struct StuntIKSettings
{
    RECORD(StuntIKSettings)

    bool UseLeftHandIK = true;
    bool UseRightHandIK = true;
    bool UseLeftFootIK = true;
    bool UseRightFootIK = true;
    bool UsePelvisIK = true;

    bool operator==(const StuntIKSettings&) const = default;
};

struct StuntConditions
{
    RECORD(StuntConditions)

    bool InAir = false;
    bool IsMultiControls = false;
    BikeControlsTypes FirstControl = BikeControlsTypes::None;
    BikeControlsTypes SecondControl = BikeControlsTypes::None;

    /// The one that starts the stunt.
    BikeControlsTypes Control() const { return IsMultiControls ? SecondControl : FirstControl; }
};

/// The stances that a rider can hold, and the controls that start them. Of two with one kind or one control, the first
/// counts.
class StuntsSettings final : public Asset
{
    OBJECT_TYPE(StuntsSettings)

    struct Stunt
    {
        RECORD(Stunt)

        StuntTypes Type = StuntTypes::None;
        StuntIKSettings IKSettings;
        StuntConditions Conditions;
    };

    bool IsValid() const { return !Stunts.empty(); }
    // What is not listed gives `None`, or all limbs.
    StuntTypes GetStuntTypeByControl(BikeControlsTypes control) const;
    BikeControlsTypes GetControlByStuntType(StuntTypes stuntType) const;
    StuntIKSettings GetStuntIKSettingsByType(StuntTypes stuntType) const;

    std::vector<Stunt> Stunts;

private:
    const Stunt* StuntOn(BikeControlsTypes control) const;
};
}
