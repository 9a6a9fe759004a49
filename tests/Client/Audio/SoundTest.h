#pragma once

#include "Client/Audio/AudioSystem.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"

namespace Testing
{
/// The shipped sound system as the client's, with every switch on.
inline Game::AudioSystem& AddAudioSystem()
{
    return Engine::Instantiate(*Engine::Catalogue::Get<Game::AudioSystem>("templates/sound/Standalone"));
}
}
