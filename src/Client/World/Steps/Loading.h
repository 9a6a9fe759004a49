#pragma once

// The beginning and the end of loading a world.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void PrewarmAssets(WorldServices& world);

/// The room has answered, or has been waited for long enough.
Observable<> FirstBikeDue(WorldServices& world);
void MakeFirstBike(WorldServices& world);
Observable<> FirstBikeMissing(WorldServices& world);
void ReportMissingBike(WorldServices& world);

Observable<> PlayerReady(WorldServices& world);
void HideLoadingScreen(WorldServices& world);

void TellDebugWindow(WorldServices& world);
}
