#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Label;
}

namespace Game
{
/// The frame rate, in a label that is empty while the meter is not initialised.
class FPSMeter final : public InitializableComponent<>
{
    GAME_COMPONENT(FPSMeter, Unit)

private:
    void Init() override;
    void Capture() const;

    Ref<Label> _label;
    std::string _postfix = " fps";
    float _updateIntervalSeconds = 0.5f;
};
}
