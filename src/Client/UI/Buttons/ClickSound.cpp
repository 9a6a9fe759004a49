#include "Client/UI/Buttons/ClickSound.h"

#include "Client/Audio/AudioSlot.h"
#include "Engine/Canvas/Control.h"

namespace Game
{
DESCRIBE_TYPE(ClickSound, Component);

void ClickSound::OnPointerClick(const PointerEvent&)
{
    const Control* control = GetSceneObject().Find<Control>();
    if (control && control->IsInteractable())
        Play();
}

void ClickSound::Play()
{
    PlayFlat(AudioTypes::UISound, "sounds/ui/Click");
}
}
