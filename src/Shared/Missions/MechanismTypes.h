#pragma once

#include "Engine/Base/EnumDesc.h"
#include "Runtime/Game.h"
#include "WebContent/Records/MechanismRecords.h"

namespace Game
{
/// The side tasks of deliveries.
enum class MechanismTypes
{
    None,
    Heating,          ///< keep the cargo warm by riding through points
    Collector,        ///< pick points up on the way
    DangerousDriving, ///< pass cars closely
    StuntMaker,
    FastDriving,
    Flight,
};

/// Named by their codes in the game data.
inline const EnumDesc& DescOf(MechanismTypes)
{
    using enum MechanismTypes;
    static const EnumDesc desc{{{Heating, "HEATING"},
                                {Collector, "COLLECTOR"},
                                {DangerousDriving, "DANGEROUS_DRIVING"},
                                {StuntMaker, "STUNT_MAKER"},
                                {FastDriving, "FAST_DRIVING"},
                                {Flight, "FLIGHT"}}};
    return desc;
}

/// `None` for a code that the game does not know.
inline MechanismTypes MechanismTypeOf(const WebContent::Mechanisms& mechanism)
{
    return ParseEnum<MechanismTypes>(mechanism.Type).value_or(MechanismTypes::None);
}
}
