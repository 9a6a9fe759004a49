/*
 * Activates the app, checking again after the awaited `Initialize`, since that may fail.
 */
#include "Analytics/FacebookAnalytics.h"

namespace Game
{
Task<> FacebookAnalytics::Activate(ISocialNetworkService& network)
{
    if (!network.IsInitialized())
        co_await network.Initialize();
    if (network.IsInitialized())
        network.ActivateApp();
}
}
