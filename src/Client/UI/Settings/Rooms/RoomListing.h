#pragma once

#include "Engine/Base/EnumDesc.h"
#include "MetaNetwork/AuthResponses.h"

namespace Game
{
struct ShortRoomInfo;

namespace WebContent
{
struct RealmSettings;
}

/// A room as the player sees it in the list.
struct ListedRoom
{
    RealtimeRoomInfoConfig RoomInfoConfig;
    bool HasVisitedRecently = false;
    /// Milliseconds; none if the server did not answer.
    std::optional<int64_t> Ping;
};

enum class Signal
{
    None,
    VeryBad,
    Bad,
    Normal,
    Good,
    Excellent,
};
DESCRIBE_ENUM(Signal, None, VeryBad, Bad, Normal, Good, Excellent)

/// Which rooms are listed, and in what order.
namespace RoomListing
{
/// The present room, and then each other room of that language that is neither full nor, for a player who has not yet
/// seen two rooms, too empty. None has a ping yet. `offered` holds at least one room.
std::vector<ListedRoom> Choose(const std::vector<RealtimeRoomInfoConfig>& offered, RealtimeRoomInfoConfig present,
                               std::string_view languageCode, const std::vector<ShortRoomInfo>& visited,
                               const WebContent::RealmSettings& settings);
/// The first stays the first. Then come those visited lately, the nearer before the farther, the fuller first.
void Sort(std::vector<ListedRoom>& rooms);
Signal SignalOf(std::optional<int64_t> ping, const WebContent::RealmSettings& settings);
}
}
