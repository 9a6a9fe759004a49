#pragma once

#include "Engine/Base/Disposable.h"
#include "Runtime/Game.h"

#include <string>

namespace Engine
{
class Label;
}

namespace Game
{
/// What a mission is called, in phrase keys.
struct MissionName
{
    std::string TitleCode;
    /// Only a delivery has one.
    std::string CargoTypeCode;

    bool IsDelivery() const { return !CargoTypeCode.empty(); }
    /// Keeps the title, and after it the cargo, in the label in the current language.
    [[nodiscard]] Disposable ShowIn(Label& label) const;
};
}
