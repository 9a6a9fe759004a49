#include "Client/UI/Settings/Rooms/RoomListing.h"

#include "Engine/Base/Text.h"
#include "Shared/User/Parts/UserSettings.h"
#include "WebContent/Content.h"

#include <set>

namespace Game::RoomListing
{
std::vector<ListedRoom> Choose(const std::vector<RealtimeRoomInfoConfig>& offered, RealtimeRoomInfoConfig present,
                               std::string_view languageCode, const std::vector<ShortRoomInfo>& visited,
                               const WebContent::RealmSettings& settings)
{
    // If the list lacks the present room, its first stands in for what only the list knows.
    const auto found = std::ranges::find(offered, present.RoomId, &RealtimeRoomInfoConfig::RoomId);
    const RealtimeRoomInfoConfig& entry = found == offered.end() ? offered.front() : *found;
    present.OrleansServerIP = entry.OrleansServerIP;
    present.PlayerInRoomCount = entry.OrleansServerIP.empty() ? 0 : entry.PlayerInRoomCount;

    std::set<std::string> visitedNames;
    for (const ShortRoomInfo& room : visited)
        visitedNames.insert(room.roomName);
    const int fewestPlayers = visitedNames.size() < 2 ? settings.MinPlayersToPlay : 0;

    std::set<std::string> listedIds{present.RoomId};
    std::vector<ListedRoom> rooms{{std::move(present), true}};
    for (const RealtimeRoomInfoConfig& room : offered)
        if (Text::EqualsIgnoreCase(room.LanguageCode, languageCode) && room.PlayerInRoomCount >= fewestPlayers &&
            room.PlayerInRoomCount < settings.MaxPlayersToHide && listedIds.insert(room.RoomId).second)
            rooms.push_back({room, visitedNames.contains(room.RoomName)});
    return rooms;
}

void Sort(std::vector<ListedRoom>& rooms)
{
    const auto rank = [](const ListedRoom& room) {
        return std::tuple(!room.HasVisitedRecently, room.Ping.value_or(INT64_MAX),
                          -room.RoomInfoConfig.PlayerInRoomCount);
    };
    if (!rooms.empty())
        std::ranges::stable_sort(rooms.begin() + 1, rooms.end(), {}, rank);
}

Signal SignalOf(std::optional<int64_t> ping, const WebContent::RealmSettings& settings)
{
    if (!ping)
        return Signal::None;
    const std::pair<int64_t, Signal> slowestOf[] = {{settings.ExcellentSignal, Signal::Excellent},
                                                    {settings.GoodSignal, Signal::Good},
                                                    {settings.NormalSignal, Signal::Normal},
                                                    {settings.BadSignal, Signal::Bad}};
    for (const auto& [slowest, signal] : slowestOf)
        if (*ping <= slowest)
            return signal;
    return Signal::VeryBad;
}
}
