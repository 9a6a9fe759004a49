#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Missions/Widgets/MissionWidgetParams.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
/// The picture and the name of a delivery's side task.
class MechanismInfoView final : public ClientInitializableComponent<MechanismInfoViewParams>
{
    GAME_COMPONENT(MechanismInfoView, MechanismInfoViewParams)

private:
    void Init() override;

    // Either may be none.
    Ref<Image> _icon;
    Ref<Label> _title;
};
}
