#include "Client/World/MapMarkSources.h"

#include "Client/UI/Map/MapMarkFactory.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"

namespace Game
{
namespace
{
using Wanted = std::vector<WantedMapMark>;

WantedMapMark Rider(std::string code, Ref<IPlayer> player)
{
    return {std::move(code), [player](const MapMarkFactory& marks) -> auto& {return marks.CreatePlayer(player);
}
};
}

Wanted OwnPlayer(const WorldServices& world)
{
    return {Rider("", world.Riding.LocalPlayer.get())};
}

Wanted OtherRiders(const WorldServices& world)
{
    Wanted marks;
    for (const auto& [netId, player] : world.Riding.PlayerSpawner->RemotePlayersByNetId())
        if (player && player.Get() != world.Riding.LocalPlayer.get())
            marks.push_back(Rider(std::to_string(netId), player));
    return marks;
}
}

std::vector<MapMarkSource> MapMarkSources(const WorldServices& world)
{
    const auto of = [&world](Wanted (*enumerate)(const WorldServices&)) {
        return [&world, enumerate] { return enumerate(world); };
    };
    using enum MapMarkType;
    return {
        {.Kind = OtherPlayers,
         .Enumerate = of(OtherRiders),
         .Changed = world.Riding.PlayerSpawner->Update().Map([](int64_t netId) { return std::to_string(netId); })},
        {.Kind = Player, .Enumerate = of(OwnPlayer)},
    };
}
}
