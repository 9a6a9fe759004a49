#include "Client/Audio/AudioSystem.h"
#include "Client/ClientDependenciesAsset.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
/// After an `AudioSystem` on its object: makes that the client's in a scene without a start-up, with every switch on.
class StandaloneAudio final : public Component
{
    OBJECT_TYPE(StandaloneAudio)

protected:
    void OnCreated() override
    {
        AudioSystem* const system = GetSceneObject().Find<AudioSystem>();
        ClientDependenciesAsset::Instance().AudioSystem = system;
        system->EnableAll();
    }
};

DESCRIBE_TYPE(StandaloneAudio, Component);
}
