#pragma once

#include "Engine/Scene/Component.h"

namespace Engine
{
/// The ear. The one enabled last counts; without any, sound is heard from the origin.
class AudioListener : public Component
{
    OBJECT_TYPE(AudioListener)

    /// Null if none is running.
    static AudioListener* Current();

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};
}
