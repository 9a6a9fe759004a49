#pragma once

#include "Client/Traffic/PedestrianAi.h"
#include "Client/Traffic/TrafficBaseSpawner.h"

namespace Game
{
class TemplatePool;

/// Puts pedestrians on the sidewalks around the rider.
class PedestrianSpawner final : public TrafficBaseSpawner
{
public:
    struct Params
    {
        Ref<PedestrianSpawnSettings> Settings;
        Ref<ITrafficCityProvider> TrafficCityProvider;
        Ref<SceneObject> PedestriansRoot;
        Ref<Game::TemplatePool> TemplatePool;
        Ref<IPlayer> LocalPlayer;
    };

    explicit PedestrianSpawner(const Params& params);

    /// Serves whoever starts a pedestrian of his own, too; that is then neither counted nor removed here.
    PedestrianAi::Params CreateParams(const PedestrianWaypoint& spawnWaypoint) const;
    PedestrianAi& SpawnObject(const PedestrianWaypoint& spawnWaypoint);

private:
    void SpawnObjects(int countToSpawn) override;
    void RemoveObject(IObjectAi& object) override { object.Dispose(); }

    const Params _params;
};
}
