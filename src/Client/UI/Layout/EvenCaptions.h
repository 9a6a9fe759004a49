#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Engine
{
class Label;
}

namespace Game
{
/// Gives the captions of the buttons in a row one size: that of the one which must shrink most to fit its button.
class EvenCaptions final : public Component
{
    OBJECT_TYPE(EvenCaptions)

private:
    struct Caption
    {
        Ref<Label> Text;
        /// The size that the template gives.
        float Size = 0;
    };

    void OnCreated() override;
    void OnLateFrame() override;
    /// What the sizes depend on.
    std::string Situation() const;

    std::vector<Caption> _captions;
    std::string _situation;
};
}
