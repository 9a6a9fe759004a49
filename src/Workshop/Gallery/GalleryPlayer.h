#pragma once

#include "Client/Adverts/DummyAdvertSystem.h"
#include "Client/Bank/BankExchangeHandler.h"
#include "Client/Bank/PurchaseFlow.h"
#include "Shared/Link/IMetaLink.h"
#include "Shared/Link/RpcIdProvider.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/User.h"

namespace Game
{
/// Adds a player with some money, and the bank, to the services of a page. Its server knows only how to exchange and
/// to confirm an advert, and takes a second over either.
class GalleryPlayer final : public Object, private IMetaLink, private IServerTimeSystem
{
public:
    GalleryPlayer();

    void Give(const RewardMoney& money);
    const IServerTimeSystem& ServerTime() const { return *this; }

private:
    Task<std::optional<std::string>> RpcText(std::string api, std::string parametersJson) override;
    Task<std::optional<std::vector<StoredObject>>> GetCollectionData(std::string, std::vector<std::string>) override;
    Observable<std::string> NotificationReceived() const override { return _notifications; }
    Observable<std::string> LateReplyReceived() const override { return {}; }
    int64_t GetTimeSec() const override;

    ReactiveCommand<std::string> _notifications;
    RpcIdProvider _rpcIds;
    UserDiffHandler _front{*this, _rpcIds};
    DummyAdvertSystem _adverts{_front};
    User _state;
    BankExchangeHandler _bank;
    PurchaseFlow _purchases{_state, _bank, _front};
};
}
