/*
 * Replaces the world in two stages, reading and then building, with half a second of real time
 * between them.
 */
#include "Client/DebugWindow/LoadWorld.h"

#include "Client/Loading/LoadingScreen.h"
#include "Client/Scenes/ScenesLoader.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
// The arguments come by value, so they live on in the coroutine while it waits.
Task<> LoadWorld(Ref<ScenesLoader> scenes, WorldEntryPointParams params, std::string address)
{
    constexpr float SecondsToSettle = 0.5f;
    scenes->SetLoadingStep(LoadingStep::LoadingMetaScene);
    const Task<> reading = scenes->StartWorldLoading(std::move(address));
    co_await reading;
    const Task<> settling = RealDelay(SecondsToSettle);
    co_await settling;
    const Task<> building = scenes->FinishWorldLoading(params);
    co_await building;
}
}
