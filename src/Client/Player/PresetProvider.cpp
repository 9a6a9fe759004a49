/*
 * Shares one load per preset address among all callers. GetBikePreset finds the bike's address,
 * starts a load if there is no usable one, and gives each caller a task of its own that waits for
 * the shared result. The loads stay in the map until the hook clears it.
 */
#include "Client/Player/PresetProvider.h"

#include "Client/Player/BikePreset.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Loop.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Tasks/CompletionSource.h"
#include "Runtime/Log.h"
#include "WebContent/Content.h"

#include <map>

namespace Game
{
namespace
{
struct PresetLoad
{
    // A load still running is usable, and so is one that ended with a preset. One that ended with
    // null is not, nor is an entry that the map has just made, so both lead to a new load.
    bool IsUsable() const { return Load && (!Result.IsDone() || Result.Result()); }

    std::shared_ptr<AssetLoad> Load;
    Task<Ref<BikePreset>> Result;
};

/// By address and not by bike, because new content may give a bike another preset.
std::map<std::string, PresetLoad> loads;
const LoopHook forgetLoads(Phase::EndTasks, [] { loads.clear(); });

PresetLoad StartLoad(const std::string& address)
{
    // The callback keeps a copy, as the load can end long after this function has returned.
    const CompletionSource<Ref<BikePreset>> source;
    const auto end = [source, address](AssetLoad& load) {
        const Ref<BikePreset> preset = load.Get<BikePreset>();
        // The catalogue has said why a load has failed.
        if (!preset && load.GetStatus() != AssetLoad::Status::Failed)
            Log::Error(Format("Expected a bike's preset at \"{0}\"", address));
        source.SetResult(preset);
    };
    PresetLoad started{Catalogue::Load(address, end), source.GetTask()};
    // A load that could not start is ended by hand, or those awaiting its task would wait forever.
    if (started.Load->GetStatus() == AssetLoad::Status::CouldNotStart)
        end(*started.Load);
    return started;
}

/// A task for one caller, who may cancel it.
Task<Ref<BikePreset>> Await(Task<Ref<BikePreset>> shared)
{
    const Ref<BikePreset> preset = co_await shared;
    co_return preset;
}
}

Task<Ref<BikePreset>> PresetProvider::GetBikePreset(const Content& content, int bikeId)
{
    const auto* const bike = content.Bikes.Find(bikeId);
    // A finished task, so the caller goes on without a load or a map entry.
    if (!bike)
        return Task<Ref<BikePreset>>::FromResult(nullptr);
    PresetLoad& load = loads[bike->Preset];
    if (!load.IsUsable())
        load = StartLoad(bike->Preset);
    return Await(load.Result);
}
}
