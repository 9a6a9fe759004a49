#pragma once

#include "Shared/Missions/DeliveryTerms.h"

namespace Game
{
/// What the cargo needs of any delivery: the city's, a campaign's or an event's.
class IDeliveryMission
{
public:
    virtual DeliveryMissionPackageTypes PackageType() const = 0;
    virtual CargoDamageModifiers CargoDamageModifier() const = 0;
    virtual CargoDamageModifiers CargoLongStayDamageModifier() const = 0;

protected:
    ~IDeliveryMission() = default;
};
}
