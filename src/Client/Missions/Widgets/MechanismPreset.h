#pragma once

#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Engine
{
class Sprite;
}

namespace Game
{
/// The picture and the short name of each kind of side task.
class MechanismPreset final : public Asset
{
    OBJECT_TYPE(MechanismPreset)

    static constexpr const char* MechanismPresetName = "presets/MechanismPreset";

    struct MechanismData
    {
        RECORD(MechanismData)

        /// The `Type` of a `Mechanisms` record.
        std::string MechanismType;
        Ref<Sprite> MechanismIcon;
        /// A phrase key.
        std::string MechanismHint;
    };

    /// Null for a type without an entry.
    const MechanismData* GetMechanismData(std::string_view mechanismType) const;

private:
    std::vector<MechanismData> _mechanismDatas;
};
}
