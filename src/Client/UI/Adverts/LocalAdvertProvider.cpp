#include "Client/UI/Adverts/LocalAdvertProvider.h"

#include "Client/UI/Adverts/AdvertCardWindow.h"
#include "Engine/Device/LocalServices.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/Calls/Money.h"
#include "Shared/User/UserDiffHandler.h"

namespace Game
{
Disposable LocalAdvertProvider::Connect(Ref<IWindowManager> windows, Ref<UserDiffHandler> server)
{
    LocalAdvertService& service = LocalServices::Instance().Adverts;
    service.Play = [windows] {
        const WindowLease<AdvertCardWindow> card = windows->Show<AdvertCardWindow>();
        return FirstValue(card->OnClosed().Map([card] { return card->IsWatched(); }));
    };
    service.OnWatched = [server](const std::string& customData) {
        server->Rpc(Calls::VideoAdReward, Records::FromText<AdvertCustomData>(customData));
    };
    return Disposable::FromAction([&service] {
        service.Play = nullptr;
        service.OnWatched = nullptr;
    });
}
}
