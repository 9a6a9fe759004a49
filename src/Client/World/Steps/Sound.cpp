/*
 * Starts music and ambience once the player is ready, swaps in other music during a race and plays
 * single effects on events. The subscriptions go into world.Disposables and end with it.
 */
#include "Client/World/Steps/Sound.h"

#include "Client/Audio/AudioSlot.h"
#include "Client/Audio/AudioSystem.h"
#include "Client/Audio/BackgroundSound.h"
#include "Client/Events/Views/EventRaceMissionUI.h"
#include "Client/World/Services/GarageServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"

namespace Game::Steps
{
namespace
{
void PlayRaceMusic(WorldServices& world)
{
    // The display lives exactly as long as the race, however that ends.
    const auto playing = std::make_shared<DisposableSlot>();
    // Keeping the override in the slot holds it in force; the empty Disposable stored when racing
    // stops releases it.
    const auto follow = [playing, music = world.Scene.Music](bool isRacing) {
        *playing = isRacing ? music->Override({AudioTypes::Music, {"sounds/music/Event"}}) : Disposable();
    };
    world.Scene.RaceDisplay->IsInitialized().Subscribe(follow).AddTo(world.Disposables);
}
}

void InitSound(WorldServices& world)
{
    // The local player is read inside the callback, so it need not exist yet when InitSound runs.
    const auto begin = [&world] {
        world.Client.AudioSystem->SubscribeSettingsChanged(world.Client.LocalDataStorage);
        const Observable<UserActiveState> whereabouts = world.Riding.LocalPlayer->UserActiveState();
        for (const Ref<BackgroundSound>& sound : {world.Scene.Music, world.Scene.Ambience})
            sound->Init({whereabouts}).AddTo(world.Disposables);
    };
    world.Garage.GaragesSystem.PlayerReady().Subscribe(begin).AddTo(world.Disposables);
    PlayRaceMusic(world);
    // When(true) picks the moment of leaving the area; coming back in makes no splash.
    world.Riding.Resetter.AreaLeft()
        .When(true)
        .Subscribe([] { PlayFlat(AudioTypes::CollisionSound, "sounds/bike/Splash"); })
        .AddTo(world.Disposables);
}

void ChimeAt(const Observable<>& points, WorldServices& world)
{
    points.Subscribe([] { PlayFlat(AudioTypes::UISound, "sounds/ui/Reward"); }).AddTo(world.Disposables);
}
}
