#pragma once

#include "Client/LocalStorage/SettingsShowingPlace.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Base/Ref.h"
#include "Runtime/Game.h"

#include <string>

namespace Game
{
class IAnalytics;
class LocalDataSettings;
class UserNotifications;

/// Reports in one event all that the player has changed in one visit to the settings.
class SettingsAnalyticHelper
{
public:
    /// Both references must outlive it.
    SettingsAnalyticHelper(Ref<IAnalytics> analytics, const LocalDataSettings& settings,
                           const UserNotifications& notifications);

    void SetStartAnalyticData() { _startValues = TakeSnapshot(); }
    /// Nothing is sent if all is as it was at the start.
    void TrySendSettingsChangedAnalytic(SettingsShowingPlace placeFrom) const;

private:
    using Snapshot = OrderedMap<std::string, std::string>;

    Snapshot TakeSnapshot() const;

    Ref<IAnalytics> _analytics;
    const LocalDataSettings& _settings;
    const UserNotifications& _notifications;
    Snapshot _startValues;
};
}
