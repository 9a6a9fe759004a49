/*
 * Keeps the parts of the city together for one world. They are direct members, so they are built
 * from top to bottom and destroyed in reverse.
 */
#pragma once

#include "Client/City/TrafficCrossCollectionController.h"
#include "Client/City/TrafficStateModel.h"
#include "Client/Districts/DistrictsSystem.h"
#include "Client/Environment/GamePlayTargetBillboardsManager.h"
#include "Client/Graphics/GraphicsSettingsController.h"
#include "Client/Sectors/ResourceManager.h"
#include "Client/Sectors/SectorManager.h"
#include "Client/World/AssetPreloader.h"
#include "Client/World/Services/Found.h"
#include "Runtime/Made.h"

namespace Game
{
// Only declared here: whoever reaches into these two must include their headers.
class EnvironmentView;
class ZeltGraph;

/// Where things are, and what is loaded for them.
struct CityServices
{
    AssetPreloader Preloader;
    // Reaching for it throws when the scene has no graph; test it first where it is optional.
    Found<ZeltGraph> Graph;
    Ref<EnvironmentView> Environment;
    Made<TrafficStateModel> TrafficState;
    TrafficCrossCollectionController TrafficLights;
    DistrictsSystem Districts;
    GraphicsSettingsController Graphics;
    GamePlayTargetBillboardsManager Billboards;
    ResourceManager Meshes;
    SectorManager Sectors;
};
}
