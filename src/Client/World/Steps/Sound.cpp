#include "Client/World/Steps/Sound.h"

#include "Client/Audio/AudioLayer.h"
#include "Client/Audio/AudioSlot.h"
#include "Client/Audio/AudioSystem.h"
#include "Client/Audio/BackgroundSound.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Scene/Catalogue.h"

namespace Game::Steps
{
void InitSound(WorldServices& world)
{
    const auto begin = [&world] {
        world.Client.AudioSystem->SubscribeSettingsChanged(world.Client.LocalDataStorage);
        const Observable<UserActiveState> whereabouts = Ref(world.Riding.LocalPlayer.get())->UserActiveState();
        for (const Ref<BackgroundSound>& sound : {world.Scene.Music, world.Scene.Ambience})
            sound->Init({whereabouts}).AddTo(world.Disposables);
    };
    world.Garage.GaragesSystem.PlayerReady().Subscribe(begin).AddTo(world.Disposables);
}

void ChimeAt(const Observable<>& points, WorldServices& world)
{
    const auto chime = [] {
        if (const Ref<AudioLayer> layer = FindAudioLayer(AudioTypes::UISound))
            layer->Play(Catalogue::Get<AudioClip>("sounds/ui/Reward"), {});
    };
    points.Subscribe(chime).AddTo(world.Disposables);
}
}
