/*
 * Gives the two kinds of collectable their rules behind one interface, chosen by bonus type in the
 * factory at the end. A unique one hides itself at the touch with a local flag and comes back only
 * if the claim is refused. A repeatable one keeps no flag and relies wholly on the cooldown that
 * its system works out from the player's state. Both hand the server call to `RewardClaim`, and
 * hold what belongs to it in their own members.
 */
#include "Client/Collectables/CollectableBehaviours.h"

#include "Analytics/IAnalytics.h"
#include "Client/Bank/RewardClaim.h"
#include "Client/Collectables/RepeatableCollectableSystem.h"
#include "Engine/Base/Format.h"
#include "MetaNetwork/KeptCalls.h"
#include "Shared/User/Calls/Goals.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "WebContent/Content.h"
#include "WebContent/Records/DistrictRecords.h"

namespace Game
{
namespace
{
/// The rider is then out of its reach, and touches it again only on purpose.
constexpr float SecondsAfterRefusal = 10;

/// Gone at the touch, before the server has answered.
class UniqueCollectableBehaviour final : public CollectableBehaviourBase
{
public:
    // The record is looked up once and may be null, if the content does not have the code. The
    // reward code is then empty, and a touch claims nothing.
    UniqueCollectableBehaviour(const CollectableData& data, const CollectableBehaviourFactory& services)
        : CollectableBehaviourBase(data), _model(services.Uniques), _analytics(services.Analytics),
          _record(services.Content->Collectables.Find(data.BonusCode))
    {
    }

    // The local flag covers the time in which the model does not yet know of the take.
    bool IsCollectableAvailable() const override { return !_taken && _model->CanTakeCollectable(Data().BonusCode); }
    // The model knows nothing of the local flag, so a refusal has to be announced by a stream of
    // its own.
    Observable<> ObserveCollectableRefresh() const override { return _model->Updated().Merge(_offeredAgain); }
    std::string GetRewardMoneyCode() const override { return _record ? std::string(_record->RewardMoneyCode) : ""; }

    void HandleCollectableTaken() override
    {
        const std::string& code = Data().BonusCode;
        if (!_record)
            return;
        // Set before the claim is made: the controller asks for availability right after this
        // method returns, and takes the view away on that answer.
        _taken = true;
        const auto call = [&] {
            _analytics->SendCollectableTake(code);
            return _model->TakeCollectable(code, {"collectable_" + GetRewardMoneyCode(), code});
        };
        // `CollectableNotices` celebrate, as long as the world lasts.
        const RpcCall claim =
            RewardClaim::Make(KeptCalls::ThingOf(Calls::CollectableTake, {code}), call, nullptr, _pay);
        // The flag must fall before the stream fires, as listeners ask `IsCollectableAvailable` at
        // once.
        const auto offerAgain = [this] {
            _taken = false;
            _offeredAgain.Execute();
        };
        // Only a claim that failed gets here; after a success the flag stays set for the life of
        // this behaviour.
        _refusal = claim.Success().When(false).Delay(SecondsAfterRefusal).Subscribe(offerAgain);
    }

private:
    Ref<UserCollectables> _model;
    Ref<IAnalytics> _analytics;
    const WebContent::Collectables* _record;
    ReactiveCommand<> _offeredAgain;
    DisposableGroup _pay;
    DisposableSlot _refusal;
    bool _taken = false;
};

/// There until the player's state says that it was taken.
class RepeatableCollectableBehaviour final : public CollectableBehaviourBase
{
public:
    RepeatableCollectableBehaviour(const CollectableData& data, const CollectableBehaviourFactory& services)
        : CollectableBehaviourBase(data), _system(services.Repeatables),
          _kind(services.Content->CollectableRepeatableTypes.Find(data.BonusCode))
    {
    }

    // The cooldown is in whole seconds, so below 1 means 0 or less, the same limit that `Collect`
    // uses.
    bool IsCollectableAvailable() const override { return _system->GetCoolDownSec(Data().BonusId) < 1; }
    Observable<> ObserveCollectableRefresh() const override { return _system->Changed(); }
    std::string GetRewardMoneyCode() const override { return _kind ? std::string(_kind->MoneyCode) : ""; }

    void HandleCollectableTaken() override
    {
        const int id = Data().BonusId;
        // Nothing is hidden here. The view stays until the system's `Changed` fires and the
        // cooldown has become positive.
        const auto call = [this, id] { return _system->Collect(id); };
        // `CollectableNotices` celebrate it too.
        RewardClaim::Make(KeptCalls::ThingOf(Calls::CollectableRepeatableTake, {id}), call, nullptr, _pay);
    }

private:
    Ref<RepeatableCollectableSystem> _system;
    const WebContent::CollectableRepeatableTypes* _kind;
    DisposableGroup _pay;
};
}

std::unique_ptr<CollectableBehaviourBase> CollectableBehaviourFactory::CreateBehaviour(
    const CollectableData& data) const
{
    switch (data.BonusType)
    {
    case CollectableBonusType::Unique: return std::make_unique<UniqueCollectableBehaviour>(data, *this);
    case CollectableBonusType::Repeatable: return std::make_unique<RepeatableCollectableBehaviour>(data, *this);
    }
    // Reached only by a value outside the two enumerators above, such as a bad number in the data.
    throw std::invalid_argument(Format("Unsupported collectable bonus type {0}", static_cast<int>(data.BonusType)));
}
}
