#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Label;
}

namespace Game
{
struct DataRelatedTimerParams
{
    /// Seconds.
    std::function<double()> TimeLeftResolver;
};

/// Asks for the time left once a second and shows it.
class DataRelatedTimer final : public ClientInitializableComponent<DataRelatedTimerParams>
{
    GAME_COMPONENT(DataRelatedTimer, DataRelatedTimerParams)

private:
    void Init() override;

    Ref<Label> _textTimer;
};
}
