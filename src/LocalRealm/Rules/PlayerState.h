#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Engine/Base/Random.h"
#include "LocalRealm/Meta/PlayerTransaction.h"
#include "Shared/User/Diff.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/PlayerRules.h"
#include "Shared/User/RefusalReason.h"

namespace LocalRealm
{
using namespace Engine;
using namespace Game;
using enum RefusalReason;

class IEventHost;

/// What all rules of one realm share.
struct RuleContext
{
    std::shared_ptr<const Content> GameData;
    bool AllowsCheats = false;
    Engine::Random Random;
    bool HasEvents = true;
    /// Null if the rules run without rooms.
    IEventHost* EventHost = nullptr;
};

/// What the server remembers about a player for its own checks. Times are Unix seconds.
struct Ledger
{
    struct EventEntry
    {
        RECORD(EventEntry)
        std::string Uuid;
        std::string HeatKey;
    };

    RECORD(Ledger)
    int64_t CreationTime = 0;
    /// The delivery that was registered last. It outlasts the stored copy, which a client may remove before it claims.
    std::string DeliveryId;
    int DeliveryMechanismId = 0;
    bool IsDeliveryPaid = false;
    /// What it can pay at most; none for one that was registered before this was kept.
    std::optional<int> MostDeliveryReward;
    /// Nobody rides it faster.
    double LeastDeliverySeconds = 0;
    /// A follow mission leaves the stored list when its ride begins, so only a count is left when it is claimed.
    int UnpaidFollowMissions = 0;
    /// The stunt mission that was started last. It outlasts the list, which may be drawn anew during the ride.
    std::optional<StuntMissionDTO> RunningStuntMission;
    // Kept by `PlayerState::Pace`.
    double DeliveryRewardTime = 0;
    double FollowRewardTime = 0;
    double CampaignRewardTime = 0;
    double StyleRewardTime = 0;
    double NearMissRewardTime = 0;
    bool IsBikeDeliveryStarted = false;
    /// The tutorial's bike delivery may be ridden again, but pays once.
    bool IsTutorialRidePaid = false;
    /// Linking a network pays only once.
    std::vector<std::string> RewardedNetworks;
    /// Upgrade levels that were bought and that the game data has withdrawn since, by what was upgraded.
    OrderedMap<std::string, int> WithdrawnLevels;
    /// The timed events that the player has entered, until they are settled.
    std::vector<EventEntry> EventEntries;
    /// The result that was claimed last, for a client that has missed it and asks again.
    std::string LastEventUuid;
    Json LastEventResult;
};

/// One player while a rule runs. Sections are read when first asked for; those that were edited are stored and sent
/// whole, in one diff. Each is stored twice: the database cannot tell when a text in it is damaged, and without the
/// copy a player whose money cannot be read could never again earn or buy.
class PlayerState
{
public:
    PlayerState(PlayerTransaction& transaction, RuleContext& context);
    /// Makes one, runs `rule` and commits.
    static void Run(PlayerTransaction& transaction, RuleContext& context,
                    const std::function<void(PlayerState&)>& rule);

    template <class Section>
    const Section& Read(DiffMember<Section> member)
    {
        return *static_cast<Section*>(Load(SectionField(member), false));
    }

    template <class Section>
    Section& Edit(DiffMember<Section> member)
    {
        return *static_cast<Section*>(Load(SectionField(member), true));
    }

    void EditAllSections();
    Ledger& EditLedger();
    void Commit();

    /// Refuses what the player cannot afford.
    void Pay(const Price& price);
    void Earn(std::string_view moneyCode, int64_t amount);
    void EarnSoft(int64_t amount) { Earn(GameData.UiSettings->SoftMoneyCode, amount); }
    /// Checks a claim of what takes at least `seconds`. Refuses it if those that came before it would have taken more
    /// time than has passed. They may have waited for a lost link, so `most` seconds of them can come at once.
    void Pace(double Ledger::* usedUntil, double seconds, double most);

    bool OwnsBike(int bikeId);

    int64_t Now() const { return Transaction.Now(); }
    int64_t DayStart() const { return UtcDayStart(Now()); }
    int64_t NextDayStart() const { return DayStart() + SecondsPerDay; }

    /// One of `choices` with the odds of their weights; null if none has any.
    template <class Record, class WeightOf>
    const Record* Draw(const std::vector<const Record*>& choices, WeightOf weightOf)
    {
        std::vector<int> weights;
        for (const Record* choice : choices)
            weights.push_back(std::invoke(weightOf, *choice));
        const std::optional<size_t> index = DrawIndex(weights);
        return index ? choices[*index] : nullptr;
    }
    std::optional<size_t> DrawIndex(const std::vector<int>& weights);

    PlayerTransaction& Transaction;
    RuleContext& Context;
    const Content& GameData;

private:
    void* Load(const FieldDesc& section, bool isEdited);
    /// Fills the optional at `place` from the document, else from its copy, else with defaults.
    void ReadOrRestore(std::string_view key, const std::function<Json()>& readDocument, const ValueType& optional,
                       void* place);
    int Balance(std::string_view moneyCode);
    void AddToBalance(std::string_view moneyCode, int64_t change);

    Diff _sections;
    std::vector<const FieldDesc*> _edited;
    std::optional<Ledger> _ledger;
};

/// Refuses the call unless `holds`.
void Require(bool holds, RefusalReason reason);
/// Refuses the call unless `value` is 0 to `most`.
void RequireWithin(int64_t value, int64_t most);
/// What a ride has earned, but no more than `most`; a claim above that must not cost the player all. Refuses less than
/// 0.
int Capped(int claim, int64_t most);

/// Refuses the call if there is no such record.
template <class T>
T& Found(T* record)
{
    Require(record != nullptr, ERR_NOT_FOUND);
    return *record;
}

/// A list of a section, present from now on.
template <class Entry>
std::vector<Entry>& ListOf(OptionalList<Entry>& entries)
{
    return entries ? *entries : entries.emplace();
}

/// The entry of an optional list whose `key` is `value`, or null.
template <class List, class Entry, class Key, class Value>
auto* FindEntry(List& entries, Key Entry::* key, const Value& value)
{
    if (!entries)
        return decltype(entries->data())();
    const auto found = std::ranges::find(*entries, value, key);
    return found == entries->end() ? nullptr : &*found;
}

/// The entry with the `key` of `fresh`; if there is none, `fresh` is appended.
template <class Entry, class Key>
Entry& FindOrAdd(OptionalList<Entry>& entries, Key Entry::* key, std::type_identity_t<Entry> fresh)
{
    Entry* known = FindEntry(entries, key, fresh.*key);
    return known ? *known : ListOf(entries).emplace_back(std::move(fresh));
}
}
