/*
 * Holds one player's data in memory while a rule runs. `Load` fills a section on first use and
 * notes whether it is edited, and `Commit` writes the edited sections and the ledger, each with a
 * copy under a second key. `ReadOrRestore` falls back to that copy. A refusal is an exception that
 * passes through `Run`, so the edits of a refused rule are never written.
 */
#include "LocalRealm/Rules/PlayerState.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "LocalRealm/Rules/Lottery.h"
#include "Shared/User/Diff.h"

namespace LocalRealm
{
DESCRIBE(Ledger::EventEntry, FIELD(Uuid), FIELD(HeatKey));
DESCRIBE(Ledger, FIELD(CreationTime), FIELD(DeliveryId), FIELD(DeliveryMechanismId), FIELD(IsDeliveryPaid),
         FIELD(MostDeliveryReward), FIELD(LeastDeliverySeconds), FIELD(UnpaidFollowMissions),
         FIELD(RunningStuntMission), FIELD(DeliveryRewardTime), FIELD(FollowRewardTime), FIELD(CampaignRewardTime),
         FIELD(StyleRewardTime), FIELD(NearMissRewardTime), FIELD(IsBikeDeliveryStarted), FIELD(IsTutorialRidePaid),
         FIELD(RewardedNetworks), FIELD(WithdrawnLevels), FIELD(EventEntries), FIELD(LastEventUuid),
         FIELD(LastEventResult));

namespace
{
constexpr std::string_view LedgerKey = "ledger";

// "ledger" becomes "copy/ledger".
std::string CopyKey(std::string_view key)
{
    return "copy/" + std::string(key);
}
}

void Require(bool holds, RefusalReason reason)
{
    if (!holds)
        throw Refusal(reason);
}

int Capped(int claim, int64_t most)
{
    // Compared in 64 bits, so a large `most` is not truncated: a claim of 500 gives 200 if `most`
    // is 200, and 500 if it is five billion.
    Require(claim >= 0, ERR_INVALID_VALUE);
    return static_cast<int>(std::min<int64_t>(claim, most));
}

void RequireWithin(int64_t value, int64_t most)
{
    Require(value >= 0 && value <= most, ERR_INVALID_VALUE);
}

void PlayerState::Run(PlayerTransaction& transaction, RuleContext& context,
                      const std::function<void(PlayerState&)>& rule)
{
    PlayerState player(transaction, context);
    rule(player);
    player.Commit();
}

PlayerState::PlayerState(PlayerTransaction& transaction, RuleContext& context)
    : Transaction(transaction), Context(context), GameData(*context.GameData)
{
}

void* PlayerState::Load(const FieldDesc& section, bool isEdited)
{
    const ValueType& optional = *section.Type;
    void* place = section.In(&_sections);
    const std::string_view key = DocumentKey(section);
    const auto readDocument = [&] { return Transaction.ReadJson(key); };
    // Filled at most once, so references from `Read` and `Edit` name the same object, and a later
    // `Read` sees earlier edits.
    if (optional.Count(place) == 0)
        ReadOrRestore(key, readDocument, optional, place);
    // Each section is listed once, or `Commit` would write it repeatedly.
    if (isEdited && std::ranges::count(_edited, &section) == 0)
        _edited.push_back(&section);
    return optional.ItemAt(place, 0);
}

void PlayerState::ReadOrRestore(std::string_view key, const std::function<Json()>& readDocument,
                                const ValueType& optional, void* place)
{
    const auto isReadBy = [&](const std::function<Json()>& read, std::string_view consequence) {
        try
        {
            // `read` is called inside the try, so a `JsonError` it throws is handled like one from
            // the record.
            Records::Read(read(), optional, place);
        }
        catch (const JsonError& error)
        {
            LogSink::Error(Format("The document \"{0}\" of {1} is damaged, {2}: {3}", key, Transaction.UserId(),
                                  consequence, error.what()));
            // Drops what was read halfway, so the count below reports failure and the next source
            // starts empty.
            optional.Refill(place, 0);
        }
        return optional.Count(place) > 0;
    };
    const auto readCopy = [&] { return Transaction.ReadPrivate(CopyKey(key)); };
    // The copy is read only if the document gave nothing, whether missing or damaged. The default
    // made last lets `Load` and `EditLedger` dereference without a check.
    if (!isReadBy(readDocument, "so its copy takes over") && !isReadBy(readCopy, "and so is its copy"))
        optional.Refill(place, 1);
}

void PlayerState::EditAllSections()
{
    for (const FieldDesc& section : Diff::Desc.Fields)
        if (!DocumentKey(section).empty())
            Load(section, true);
}

// There is no read-only access: once asked for, the ledger is written by `Commit`, changed or not.
Ledger& PlayerState::EditLedger()
{
    const auto readDocument = [&] { return Transaction.ReadPrivate(LedgerKey); };
    if (!_ledger)
        ReadOrRestore(LedgerKey, readDocument, TypeOf<std::optional<Ledger>>, &_ledger);
    return *_ledger;
}

void PlayerState::Commit()
{
    for (const FieldDesc* section : _edited)
    {
        Json json = Records::Write(*section->Type, section->In(&_sections), {.SkipNone = true});
        // The copy goes first because the next call moves `json` away.
        Transaction.WritePrivate(CopyKey(DocumentKey(*section)), json);
        Transaction.WriteJson(DocumentKey(*section), std::move(json), section->Name());
    }
    if (_ledger)
    {
        const Json json = Records::ToJson(*_ledger);
        Transaction.WritePrivate(CopyKey(LedgerKey), json);
        Transaction.WritePrivate(LedgerKey, json);
    }
}

void PlayerState::Pay(const Price& price)
{
    const auto balanceOf = [this](std::string_view moneyCode) { return Balance(moneyCode); };
    // Checks the whole price before the first part is deducted, as `AddToBalance` itself does not
    // refuse a negative balance.
    Require(PlayerRules::CanSpend(GameData, price, balanceOf), ERR_NOT_ENOUGH_MONEY);
    for (const RewardMoney& part : price)
        AddToBalance(part.Code, -int64_t{part.Amount});
}

void PlayerState::Earn(std::string_view moneyCode, int64_t amount)
{
    // Without this check `AddToBalance` would open a balance for any unknown code. The sign of
    // `amount` is left to the caller.
    Require(GameData.Money.Contains(moneyCode), ERR_NOT_FOUND);
    AddToBalance(moneyCode, amount);
}

int PlayerState::Balance(std::string_view moneyCode)
{
    const MoneyDiff::Money* balance = FindEntry(Read(&Diff::money).money, &MoneyDiff::Money::code, moneyCode);
    return balance ? balance->amount : 0;
}

void PlayerState::AddToBalance(std::string_view moneyCode, int64_t change)
{
    int& amount = FindOrAdd(Edit(&Diff::money).money, &MoneyDiff::Money::code, {std::string(moneyCode)}).amount;
    // The sum is formed in 64 bits and checked before it is narrowed: 2147483647 plus 1 is refused
    // instead of wrapping.
    Require(std::in_range<int>(amount + change), ERR_LIMIT_REACHED);
    amount = static_cast<int>(amount + change);
}

void PlayerState::Pace(double Ledger::* usedUntil, double seconds, double most)
{
    // Each claim uses up a part of the time to come, and first what has passed without one: claims may have waited long
    // for an answer.
    constexpr double LongestOutage = 60 * 60;
    // Example with `now` 10000, `most` 300, claims of 60 seconds and an old player: an unused
    // account starts at 6400, an hour back, so 65 claims pass at once, up to 10300, and the next
    // is refused. A player created at 9900 starts there instead.
    double& until = EditLedger().*usedUntil;
    const auto now = static_cast<double>(Now());
    const auto creation = static_cast<double>(EditLedger().CreationTime);
    // An accepted claim never leaves `until` beyond `now + most`, so a value further ahead points
    // to a changed clock and would otherwise block claims until the time caught up.
    const bool wasClockSetBack = until > now + most + 1;
    until = wasClockSetBack ? now : std::max(until, std::min(now, std::max(now - LongestOutage, creation)));
    // A claim longer than `most` uses only `most`, or it could not pass even with `until` at
    // `now`.
    until += std::min(seconds, most);
    Require(until <= now + most, ERR_TOO_EARLY);
}

bool PlayerState::OwnsBike(int bikeId)
{
    return FindEntry(Read(&Diff::bikes).availableBikes, &IdEntry::id, bikeId) != nullptr;
}

std::optional<size_t> PlayerState::DrawIndex(const std::vector<int>& weights)
{
    // The qualification is needed, since the member of the same name hides the free function.
    return LocalRealm::DrawIndex(weights, Context.Random);
}
}
