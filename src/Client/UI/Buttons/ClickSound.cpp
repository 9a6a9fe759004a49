#include "Client/UI/Buttons/ClickSound.h"

#include "Client/Audio/AudioLayer.h"
#include "Client/Audio/AudioSlot.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Canvas/Control.h"
#include "Engine/Scene/Catalogue.h"

namespace Game
{
DESCRIBE_TYPE(ClickSound, Component);

void ClickSound::OnPointerClick(const PointerEvent&)
{
    const Control* control = GetSceneObject().Find<Control>();
    if (!control || !control->IsInteractable())
        return;
    if (const Ref<AudioLayer> layer = FindAudioLayer(AudioTypes::UISound))
        layer->Play(Catalogue::Get<AudioClip>("sounds/ui/Click"), AudioSettings::Default2D());
}
}
