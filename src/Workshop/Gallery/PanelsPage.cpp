// The gallery's page "Panels": what stands beside the map. Only its template names this class.

#include "Client/ClientComponent.h"
#include "Client/Collectables/CollectablesPanels.h"
#include "Shared/User/Diff.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "Workshop/Gallery/GalleryPlayer.h"

namespace Game
{
namespace
{
class PanelsPage final : public ClientComponent
{
    OBJECT_TYPE(PanelsPage)

private:
    void OnStarted() override
    {
        _player.emplace();
        Diff found;
        found.collectables.emplace().availableCollectables = std::vector<CodeEntry>{
            {"oldtown_badge_1"}, {"oldtown_badge_2"}, {"oldtown_badge_5"}, {"oldtown_helmet_1"}, {"oldtown_helmet_2"}};
        Client().User->Collectables().ApplyDiff(found);

        _overview->Init({"oldtown"}).AddTo(Disposables());
        _details->Init({{"oldtown"}}).AddTo(Disposables());
        _overview->Clicked().StartWith().Subscribe([this] { _details->Show(); }).AddTo(Disposables());
    }

    Ref<UICollectablesOverviewView> _overview;
    Ref<UICollectablesDetailedView> _details;
    std::optional<GalleryPlayer> _player;
};

DESCRIBE_TYPE(PanelsPage, Component, FIELD(_overview), FIELD(_details));
}
}
