#include "Client/World/Steps/Stunts.h"

#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game::Steps
{
void InitStuntSystem(WorldServices& world)
{
    const ClientServices& client = world.Client;
    const WebContent::StuntSettings& settings = *client.Content->StuntSettings;
    LocalPlayer& player = *Ref(world.Riding.LocalPlayer.get());
    StuntServices& stunts = world.Stunts;

    auto& flips = stunts.FlipWatcher.emplace(player, settings.MinLandingRotation);
    auto& landings =
        stunts.LandingWatcher.emplace(flips, player, settings.IdealLandingAngle, settings.GoodLandingAngle);
    auto& rotation = stunts.RotationWatcher.emplace(player);
    auto& condition = stunts.ConditionWatcher.emplace(client.User->Stunts(), *client.Content, player);
    stunts.System = std::make_unique<StuntsSystem>(
        StuntsSystemParams{.User = *client.User,
                           .Content = *client.Content,
                           .StuntsModel = stunts.Model,
                           .Player = player,
                           .TimeProvider = world.Riding.TimeProvider,
                           .RotationWatcher = rotation,
                           .StuntsAvailable = condition.StuntsAvailable(),
                           .Landing = landings.Landing(),
                           .DangerousDriving = world.Missions.DangerousDriving.StartWatching()});
    auto& ranks = stunts.RankWatcher.emplace(client.UserDiffHandler, stunts.System->RespectStuntGained(),
                                             stunts.System->RespectDangerousGained());

    for (const Disposable& part :
         {Disposable::Of(&flips), Disposable::Of(&landings), Disposable::Of(stunts.System.get()),
          Disposable::Of(&rotation), Disposable::Of(&condition), Disposable::Of(&ranks)})
        part.AddTo(world.Disposables);
}
}
