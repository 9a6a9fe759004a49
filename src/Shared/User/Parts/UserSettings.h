#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/Sections/Profile.h"
#include "Shared/User/UserPart.h"

namespace Game
{
struct ShortRoomInfo
{
    RECORD(ShortRoomInfo)
    std::string roomName;
    std::string languageCode;

    bool operator==(const ShortRoomInfo&) const = default;
};

struct AnalyticsTutorialStep
{
    RECORD(AnalyticsTutorialStep)
    std::string step;
    int index = 0;
    std::string result;

    auto operator<=>(const AnalyticsTutorialStep&) const = default;
};

/// Texts by key that the server keeps for the player. The two lists are taken from the server once and change here
/// first; all else changes when the server sends it back.
class UserSettings final : public UserPart<SettingsDiff>
{
public:
    explicit UserSettings(const UserServices& services);

    const ReadOnlyProperty<int>& CompletedMissionsAmount() const { return _completedMissionsAmount; }
    /// Sends the current amount plus one.
    RpcCall UpdateCompletedMissionsAmount(const RpcAnalyticsData& analyticsData = {});

    /// Oldest first.
    const std::vector<ShortRoomInfo>& GetLastVisitedRooms() const { return _lastVisitedRooms; }
    RpcCall AddRoomToVisited(const std::string& roomName, const std::string& languageCode);
    /// Forgets the rooms that are no longer offered, whatever their letter case. Sends nothing.
    void RemoveMissingVisitedRooms(const std::vector<ShortRoomInfo>& availableRooms);
    RpcCall UpdateLastRoomName(const std::string& roomName, const RpcAnalyticsData& analyticsData = {});

    const std::vector<AnalyticsTutorialStep>& GetSentAnalyticsTutorialSteps() const
    {
        return _sentAnalyticsTutorialSteps;
    }
    RpcCall AddSentAnalyticsTutorialStep(const std::string& stepName, int index, const std::string& result);

    // Each is empty until it was set.
    std::string GetCurrentLanguage() const;
    std::string GetShardLanguageFilter() const;
    RpcCall ChangeLanguage(const std::string& langCode, const RpcAnalyticsData& analyticsData = {});
    RpcCall UpdateShardLanguageFilter(const std::string& languageCode, const RpcAnalyticsData& analyticsData = {});

    RpcCall SaveDeviceConfiguration(const RpcAnalyticsData& analyticsData = {});

private:
    void Apply(const SettingsDiff& section) override;
    std::string ValueOf(std::string_view key) const;
    RpcCall Send(std::string_view key, std::string value, const RpcAnalyticsData& analyticsData = {});

    SettingsDiff _settings;
    ReactiveProperty<int> _completedMissionsAmount;
    std::vector<ShortRoomInfo> _lastVisitedRooms;
    /// From then on the local list counts, and the server's is only written.
    bool _areRoomsKnown = false;
    std::vector<AnalyticsTutorialStep> _sentAnalyticsTutorialSteps;
};
}
