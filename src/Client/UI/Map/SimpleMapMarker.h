#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/EnumDesc.h"
#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <array>
#include <optional>
#include <vector>

namespace Game
{
enum class SimpleMapMarkerKind
{
    DeliveryStart,
    DeliveryEnd, ///< shows its `Number`
    Follow,
    FastTrack,
    Checkpoint, ///< of a bike's delivery
    BikeDeliveryFinish,
    GaragePurchased,
    GarageForSale,
    GarageLocked,
    StuntZone,    ///< `Points` go round the zone, and `Position` is its start
    CampaignArea, ///< `Triangles` join its `Points`
    Route,        ///< a line through `Points`
};
DESCRIBE_ENUM(SimpleMapMarkerKind, DeliveryStart, DeliveryEnd, Follow, FastTrack, Checkpoint, BikeDeliveryFinish,
              GaragePurchased, GarageForSale, GarageLocked, StuntZone, CampaignArea, Route)

/// One thing on a `SimpleMap`. All places are the world's.
struct SimpleMapMarker
{
    SimpleMapMarkerKind Kind = SimpleMapMarkerKind::DeliveryStart;
    Vector3 Position;
    int Number = 1;
    std::vector<Vector3> Points;
    std::vector<std::array<int, 3>> Triangles;
    /// The colour of a route; none for the usual one.
    std::optional<Engine::Color> Color;
};
}
