/*
 * Works out when a repeatable collectable can be taken again, from the time of its last take, the
 * cooldown of its kind and the server's clock. The collection maps ids to codes; the system uses
 * it to find the kind. Each change of the player's state restarts a single timer for the next
 * return, and that timer makes the state announce a change, on which listeners ask for the
 * cooldown again.
 */
#include "Client/Collectables/RepeatableCollectableSystem.h"

#include "Engine/Reactive/ClockStreams.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/Parts/UserRepeatableCollectables.h"
#include "WebContent/Content.h"
#include "WebContent/Records/DistrictRecords.h"

namespace Game
{
namespace
{
/// The cooldown of a collectable whose kind is not known.
constexpr int64_t NeverSec = 10'000'000;
}

RepeatableCollectableCollection::RepeatableCollectableCollection(std::span<const CollectableData> datas,
                                                                 const Content& content)
{
    for (const CollectableData& data : datas)
    {
        const auto* kind = content.CollectableRepeatableTypes.Find(data.BonusCode);
        // If an id occurs twice, `try_emplace` keeps the first code.
        if (data.BonusType == CollectableBonusType::Repeatable && kind && !kind->Hidden)
            _codes.try_emplace(data.BonusId, data.BonusCode);
    }
}

std::string RepeatableCollectableCollection::GetCodeById(int id) const
{
    const auto found = _codes.find(id);
    return found == _codes.end() ? "" : found->second;
}

RepeatableCollectableSystem::RepeatableCollectableSystem(RepeatableCollectableCollection resolver,
                                                         UserRepeatableCollectables& userModel,
                                                         const IServerTimeSystem& serverTime, const Content& content)
    : _resolver(std::move(resolver)), _userModel(userModel), _serverTime(serverTime), _content(content)
{
    // Runs once at construction too, for takes that the state already holds. The members it reads
    // are set by then.
    _updates = Changed().StartWith().Subscribe([this] { RestartTimers(); });
}

void RepeatableCollectableSystem::Dispose()
{
    _updates.Clear();
    _nextReturn.Clear();
}

Observable<> RepeatableCollectableSystem::Changed() const
{
    return _userModel.Updated();
}

int64_t RepeatableCollectableSystem::GetCoolDownSec(int id) const
{
    const auto* kind = _content.CollectableRepeatableTypes.Find(_resolver.GetCodeById(id));
    // An id without a known kind thus looks as if it were cooling down, and `Collect` refuses it.
    if (!kind)
        return NeverSec;
    for (const auto& taken : _userModel.Models())
        if (taken->Id == id)
            return taken->CollectedTime + Math::RoundToInt(kind->Cooldown.Seconds()) - _serverTime.GetTimeSec() + 1;
    // Without a take on record there is nothing to wait for.
    return 0;
}

RpcCall RepeatableCollectableSystem::Collect(int id)
{
    // Checked here again, so that a take during the cooldown makes no call to the user model.
    return GetCoolDownSec(id) > 0 ? RpcCall::NotAllowed() : _userModel.Collect(id, _resolver.GetCodeById(id));
}

// One timer is enough: when it fires, this runs again.
void RepeatableCollectableSystem::RestartTimers()
{
    int64_t soonest = NeverSec;
    // Those already back are skipped, or they would set the timer to zero or less. With 30 and 90
    // seconds left, the timer runs for 30.
    for (const auto& taken : _userModel.Models())
        if (const int64_t seconds = GetCoolDownSec(taken->Id); seconds > 0)
            soonest = std::min(soonest, seconds);
    // The slot holds one timer, so a new one replaces the old. With nothing cooling down it waits
    // `NeverSec`.
    _nextReturn =
        Streams::Timer(static_cast<float>(soonest), Clock::Real).Subscribe([this] { _userModel.PublishChanged(); });
}
}
