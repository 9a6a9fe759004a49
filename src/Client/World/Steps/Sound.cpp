#include "Client/World/Steps/Sound.h"

#include "Client/Audio/AudioSystem.h"
#include "Client/Audio/BackgroundSound.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"

namespace Game::Steps
{
void InitSound(WorldServices& world)
{
    world.Client.AudioSystem->SubscribeSettingsChanged(world.Client.LocalDataStorage);
    const Observable<UserActiveState> whereabouts = Ref(world.Riding.LocalPlayer.get())->UserActiveState();
    for (const Ref<BackgroundSound>& sound : {world.Scene.Music, world.Scene.Ambience})
        sound->Init({whereabouts}).AddTo(world.Disposables);
}
}
