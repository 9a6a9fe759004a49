#include "Client/Missions/Windows/MissionName.h"

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
Disposable MissionName::ShowIn(Label& label) const
{
    const auto addCargo = [name = *this](const std::string& title) {
        if (!name.IsDelivery())
            return title;
        const LocalizationSystem& phrases = *LocalizationSystem::Client().LocalizationSystem;
        return title + ": " + phrases.TextOf(name.CargoTypeCode);
    };
    return TextLabelExtensions::LocalizeThrough(&label, LocalizationSystem::Content(), TitleCode, addCargo);
}
}
