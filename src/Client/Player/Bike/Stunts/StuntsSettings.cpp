/*
 * Answers which stunt a control starts, which control starts a stunt, and which limbs stay on the
 * bike in it. The lookups search the list from the front and fall back to a default when nothing
 * matches.
 */
#include "Client/Player/Bike/Stunts/StuntsSettings.h"

#include <algorithm>

namespace Game
{
DESCRIBE(StuntIKSettings, FIELD(UseLeftHandIK), FIELD(UseRightHandIK), FIELD(UseLeftFootIK), FIELD(UseRightFootIK),
         FIELD(UsePelvisIK));
DESCRIBE(StuntConditions, FIELD(InAir), FIELD(IsMultiControls), FIELD(FirstControl), FIELD(SecondControl));
DESCRIBE(StuntsSettings::Stunt, FIELD(Type), FIELD(IKSettings), FIELD(Conditions));
DESCRIBE_TYPE(StuntsSettings, Asset, FIELD(Stunts));

const StuntsSettings::Stunt* StuntsSettings::StuntOn(BikeControlsTypes control) const
{
    const auto found =
        std::ranges::find(Stunts, control, [](const Stunt& stunt) { return stunt.Conditions.Control(); });
    // An entry whose control was left at `None` would otherwise match a search for `None`. The
    // pointer leads into `Stunts` and holds until that list changes.
    return control == BikeControlsTypes::None || found == Stunts.end() ? nullptr : &*found;
}

StuntTypes StuntsSettings::GetStuntTypeByControl(BikeControlsTypes control) const
{
    const Stunt* const stunt = StuntOn(control);
    return stunt ? stunt->Type : StuntTypes::None;
}

BikeControlsTypes StuntsSettings::GetControlByStuntType(StuntTypes stuntType) const
{
    const auto found = std::ranges::find(Stunts, stuntType, &Stunt::Type);
    return stuntType == StuntTypes::None || found == Stunts.end() ? BikeControlsTypes::None
                                                                  : found->Conditions.Control();
}

StuntIKSettings StuntsSettings::GetStuntIKSettingsByType(StuntTypes stuntType) const
{
    // Goes from type to control to stunt, so an unlisted type becomes the control `None`, for
    // which `StuntOn` finds nothing.
    const Stunt* const stunt = StuntOn(GetControlByStuntType(stuntType));
    return stunt ? stunt->IKSettings : StuntIKSettings();
}
}
