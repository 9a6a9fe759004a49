/*
 * Carries out the calls by which a player buys, equips, upgrades and decorates bikes, buys garages
 * and sets nitro, and repairs that part of the state at sign-in. AddGarageRules ties each function
 * to its call or to the sign-in. A purchase looks up the game data's record, checks ownership and
 * availability, pays, and then changes the state. Records for looks and nitro are created on first
 * use by LooksOf, NitroOf, NitroLooksOf and WornNitroLooks, so handlers need not ask whether they
 * exist. The Grant functions give without payment and also serve the rewards of other rules.
 */
#include "Engine/Base/Format.h"
#include "Engine/Base/Math.h"
#include "LocalRealm/Rules/RuleBook.h"
#include "Shared/User/Calls/Garage.h"
#include "Shared/User/Diff.h"
#include "Shared/User/NitroCustomizationType.h"

namespace LocalRealm
{
namespace
{
/// Every player has it without buying it; 0 stands for it too.
constexpr int DefaultFlagId = 1;

// Ownership alone is not enough here: a withdrawn bike stays owned, so the game data is asked
// first and its current record is what callers get.
const WebContent::Bikes& OwnedBike(PlayerState& player, int bikeId)
{
    const WebContent::Bikes& bike = Found(player.GameData.Bikes.Find(bikeId));
    Require(player.OwnsBike(bikeId), ERR_NOT_OWNED);
    return bike;
}

// Finds or creates the bike's record of looks and completes it, so callers may use `slotsColors`
// without a check. The bike must be in the game data, as its default colour is read from there,
// but the player need not own it.
CustomizationDiff::Bike& LooksOf(PlayerState& player, int bikeId)
{
    const int color = player.GameData.Bikes.At(bikeId).DefaultColorId;
    CustomizationDiff::Bike& looks =
        FindOrAdd(player.Edit(&Diff::customization).bikes, &CustomizationDiff::Bike::id, {bikeId});
    // Paint is filled in just where none is stored, or each call would undo what SetColor has
    // chosen.
    if (!looks.slotsColors)
        looks.slotsColors = {color, color, color};
    // Listed as owned, or the client would not let the player go back to it.
    FindOrAdd(looks.colors, &IdEntry::id, {color});
    return looks;
}

// A bike without a record starts at the first level. The amount is left to the caller: GrantBike
// fills it up, SetNitroAmount takes it from the client.
NitroDiff::Amount& NitroOf(PlayerState& player, int bikeId)
{
    return FindOrAdd(player.Edit(&Diff::nitro).nitroAmounts, &NitroDiff::Amount::bikeId,
                     {.bikeId = bikeId, .levelNumber = PlayerRules::FirstLevel});
}

NitroCustomizationDTO& NitroLooksOf(PlayerState& player)
{
    std::optional<NitroCustomizationDTO>& looks = player.Edit(&Diff::customization).nitro;
    if (!looks)
        looks.emplace();
    // The defaults are added on each call and not just when the record is new, so a default that
    // the game data has changed becomes owned as well.
    const NitroCustomizationDTO::Used defaults = PlayerRules::DefaultNitroLooks(player.GameData);
    for (const int id : {defaults.fireColor, defaults.traceShape, defaults.traceColor})
        FindOrAdd(looks->availableNitro, &IdEntry::id, {id});
    return *looks;
}

NitroCustomizationDTO::Used& WornNitroLooks(PlayerState& player, int bikeId)
{
    // These defaults go into a new row. A bike that already has a row keeps what it wears.
    NitroCustomizationDTO::Used defaults = PlayerRules::DefaultNitroLooks(player.GameData);
    defaults.bikeId = bikeId;
    return FindOrAdd(NitroLooksOf(player).usedNitro, &NitroCustomizationDTO::Used::bikeId, defaults);
}

// Bikes and garages

/// Who is new, or whose bike the game data has withdrawn, gets an own bike or else the first of the garage's list. A
/// withdrawn bike stays owned for the day that it comes back.
void EnsureABikeToRide(PlayerState& player)
{
    int& equippedId = player.Edit(&Diff::bikes).equippedBikeId;
    if (player.GameData.Bikes.Contains(equippedId) && player.OwnsBike(equippedId))
        return;
    // Tuples compare from left to right and false comes before true: owned bikes first, then those
    // not hidden, then the lowest `Order`. An owned hidden bike of order 9 is (false, true, 9) and
    // beats a visible one of order 1 that is not owned, (true, false, 1).
    const auto rank = [&](const WebContent::Bikes& bike) {
        return std::tuple(!player.OwnsBike(bike.Id), bike.IsHidden, bike.Order);
    };
    const auto first = std::ranges::min_element(player.GameData.Bikes, {}, rank);
    if (first == player.GameData.Bikes.end())
        return;
    // GrantBike adds a row without looking for an old one, so a bike that is owned already must
    // not reach it.
    if (!player.OwnsBike(first->Id))
        GrantBike(player, *first);
    equippedId = first->Id;
}

/// A player leaves into the city by an own garage, so the first of the game data is a gift.
void EnsureAGarage(PlayerState& player)
{
    std::vector<CodeEntry>& owned = ListOf(player.Edit(&Diff::garages).availableGarages);
    // Withdrawn garages do not count, so a player who has no others gets the gift too. It cannot
    // be a duplicate: had the player owned the first garage, this test would have found it.
    const auto exists = [&](const CodeEntry& garage) { return player.GameData.Garages.Contains(garage.code); };
    if (const auto* first = player.GameData.Garages.First(); first && std::ranges::none_of(owned, exists))
        owned.push_back({first->Code});
}

/// A level that the game data lacks gives nothing at all, so the best one below it stands in until it comes back.
/// `levelOf` tells the level of a row if it is one of this upgrade's, and else 0.
template <class Rows, class LevelOf>
void FitLevel(PlayerState& player, int& level, const std::string& upgrade, const Rows& rows, LevelOf levelOf)
{
    OrderedMap<std::string, int>& withdrawn = player.EditLedger().WithdrawnLevels;
    const int* remembered = withdrawn.Find(upgrade);
    const int bought = std::max(level, remembered ? *remembered : 0);
    // Starts from the bottom and climbs to the highest row not above `bought`, so the rows may
    // come in any order and have gaps.
    level = PlayerRules::FirstLevel;
    for (const auto& row : rows)
        if (levelOf(row) <= bought)
            level = std::max(level, levelOf(row));
    if (level < bought)
        withdrawn[upgrade] = bought;
}

void FitUpgradeLevels(PlayerState& player)
{
    // Slots and nitro share one map of remembered levels, and the prefix of the key keeps a bike's
    // nitro apart from its slots.
    for (BikesDiff::Slot& slot : ListOf(player.Edit(&Diff::bikes).slots))
        FitLevel(player, slot.level, Format("slot/{0}/{1}", slot.bikeId, slot.slotCode), player.GameData.BikeSlotLevels,
                 [&](const auto& row) { return row.Bike == slot.bikeId && row.Slot == slot.slotCode ? row.Level : 0; });
    for (NitroDiff::Amount& nitro : ListOf(player.Edit(&Diff::nitro).nitroAmounts))
        FitLevel(player, nitro.levelNumber, Format("nitro/{0}", nitro.bikeId), player.GameData.NitroProgressionSettings,
                 [&](const auto& row) { return row.BikeId == nitro.bikeId ? row.LevelNumber : 0; });
}

void BuyBike(PlayerState& player, const BuyBikeRpcParameters& call)
{
    const WebContent::Bikes& bike = Found(player.GameData.Bikes.Find(call.bikeId));
    Require(!player.OwnsBike(bike.Id), ERR_ALREADY_OWNED);
    // A forced purchase skips both the price and the check for hidden bikes, so it is left to
    // realms that allow cheats.
    if (call.force)
        Require(player.Context.AllowsCheats, ERR_NOT_ALLOWED);
    else
    {
        Require(!bike.IsHidden, ERR_NOT_FOR_SALE);
        player.Pay(PriceOf(bike.BikePrices));
    }
    GrantBike(player, bike);
}

void EquipBike(PlayerState& player, const EquipBikeRpcParameters& call)
{
    player.Edit(&Diff::bikes).equippedBikeId = OwnedBike(player, call.bikeId).Id;
}

void UpgradeBike(PlayerState& player, const UpgradeBikeSlotRpcParameters& call)
{
    // Both the bike and the slot are checked before a record is made, or the state would gain a
    // slot that the bike lacks.
    Require(PlayerRules::HasSlot(OwnedBike(player, call.bikeId), call.slotCode), ERR_NOT_FOUND);
    std::vector<BikesDiff::Slot>& slots = ListOf(player.Edit(&Diff::bikes).slots);
    auto slot = std::ranges::find_if(slots, [&](const BikesDiff::Slot& known) {
        return known.bikeId == call.bikeId && known.slotCode == call.slotCode;
    });
    // A slot without a record counts as being at the first level. The iterator is taken anew from
    // `insert`, as growing the vector may invalidate the old one.
    if (slot == slots.end())
        slot = slots.insert(slot, {call.bikeId, call.slotCode, PlayerRules::FirstLevel});

    // Just the very next level can be bought. With rows 1, 2 and 4, a slot at 2 finds no row 3 and
    // has reached its limit.
    const auto* next = PlayerRules::FindSlotLevel(player.GameData, call.bikeId, call.slotCode, slot->level + 1);
    Require(next, ERR_LIMIT_REACHED);
    player.Pay(PlayerRules::SlotLevelPrice(*next));
    slot->level = next->Level;
}

void BuyGarage(PlayerState& player, const BuyGarageRpcParameters& call)
{
    const auto& priceSet = Found(player.GameData.GaragePriceSets.Find(call.garagePriceSetId));
    // The price comes from the set and the garage from the call, so the two must belong together.
    Require(priceSet.GarageCode == call.garageCode, ERR_INVALID_VALUE);
    auto& garages = player.Edit(&Diff::garages).availableGarages;
    Require(!FindEntry(garages, &CodeEntry::code, call.garageCode), ERR_ALREADY_OWNED);
    player.Pay(PriceOf(priceSet.GaragePrices));
    ListOf(garages).push_back({call.garageCode});
}

// Nitro

bool IsLent(PlayerState& player, int bikeId)
{
    // The bike of the delivery now on offer counts as lent, whether or not the ride has begun.
    const auto* delivery =
        player.GameData.BikeDeliveryMissions.Find(player.Read(&Diff::bikeDeliveryMissions).missionCode);
    return delivery && delivery->BikeId == bikeId;
}

void SetNitroAmount(PlayerState& player, const SetNitroRpcParameters& call)
{
    Require(player.OwnsBike(call.bikeId) || IsLent(player, call.bikeId), ERR_NOT_OWNED);
    NitroDiff::Amount& nitro = NitroOf(player, call.bikeId);
    // The bounds follow the bike's nitro level. With a capacity of 100, a report of 250 is stored
    // as 100 and one of -5 as 0.
    nitro.amount =
        Math::Clamp(call.nitroAmount, 0, PlayerRules::NitroCapacity(player.GameData, call.bikeId, nitro.levelNumber));
}

void UpgradeNitro(PlayerState& player, const UpgradeNitroRpcParameters& call)
{
    NitroDiff::Amount& nitro = NitroOf(player, OwnedBike(player, call.bikeId).Id);
    const auto* next = PlayerRules::FindNitroLevel(player.GameData, call.bikeId, nitro.levelNumber + 1);
    Require(next, ERR_LIMIT_REACHED);
    player.Pay(PriceOf(next->PricesResolve));
    // The amount stays as it was; a higher level does not fill the tank.
    nitro.levelNumber = next->LevelNumber;
}

// Looks

void BuyColor(PlayerState& player, const BuyBikeCustomizationColorRpcParameters& call)
{
    // LooksOf lists the default colour as owned, so an attempt to buy it ends at the next check
    // and costs nothing.
    const CustomizationDiff::Bike& looks = LooksOf(player, OwnedBike(player, call.bikeId).Id);
    Require(!FindEntry(looks.colors, &IdEntry::id, call.colorId), ERR_ALREADY_OWNED);
    const std::optional<Price> price = PlayerRules::ColorPrice(player.GameData, call.bikeId, call.colorId);
    Require(price.has_value(), ERR_NOT_FOR_SALE);
    player.Pay(*price);
    GrantColor(player, call.bikeId, call.colorId);
}

void SetColor(PlayerState& player, const SetBikeCustomizationColorRpcParameters& call)
{
    CustomizationDiff::Bike& looks = LooksOf(player, OwnedBike(player, call.bikeId).Id);
    Require(FindEntry(looks.colors, &IdEntry::id, call.colorId), ERR_NOT_OWNED);
    CustomizationDiff::SlotsColors& paint = *looks.slotsColors;
    // Slots count from 1 in the call and from 0 in the array, so slot 2 is `slots[1]`, which
    // points to `slot2`. The pointers lead into the stored paint, and writing through them changes
    // the state.
    const std::array slots = {&paint.slot1, &paint.slot2, &paint.slot3};
    Require(PlayerRules::IsPaintSlot(call.slot), ERR_INVALID_VALUE);
    *slots.at(call.slot - 1) = call.colorId;
}

bool OwnsFlag(PlayerState& player, int flagId)
{
    return flagId == 0 || flagId == DefaultFlagId ||
           FindEntry(player.Read(&Diff::customization).flags, &IdEntry::id, flagId);
}

void BuyFlag(PlayerState& player, const BuyBikeCustomizationFlagRpcParameters& call)
{
    const WebContent::CustomFlags& flag = Found(player.GameData.CustomFlags.Find(call.flagId));
    Require(!OwnsFlag(player, flag.Id), ERR_ALREADY_OWNED);
    Require(!flag.Unavailable, ERR_NOT_FOR_SALE);
    player.Pay(PriceOf(flag.PricesResolve));
    GrantFlag(player, flag.Id);
}

void SetFlag(PlayerState& player, const SetBikeCustomizationFlagRpcParameters& call)
{
    CustomizationDiff::Bike& looks = LooksOf(player, OwnedBike(player, call.bikeId).Id);
    // A call without a flag stores 0 and sets `flagDisabled`. OwnsFlag accepts 0, so a flag can be
    // taken off without owning another.
    looks.flagId = call.flagId.value_or(0);
    looks.flagDisabled = !call.flagId;
    Require(OwnsFlag(player, looks.flagId), ERR_NOT_OWNED);
}

/// Default looks are not for sale, so new ones must be given.
void GiveDefaultLooks(PlayerState& player)
{
    // Goes through the game data and not through the owned list, so withdrawn bikes, whose default
    // colour could not be looked up, are left out.
    for (const WebContent::Bikes& bike : player.GameData.Bikes)
    {
        if (!player.OwnsBike(bike.Id))
            continue;
        GrantColor(player, bike.Id, bike.DefaultColorId);
        WornNitroLooks(player, bike.Id);
    }
}

void BuyNitroLook(PlayerState& player, const BuyNitroCustomizationRpcParameters& call)
{
    const WebContent::CustomNitro& look = Found(player.GameData.CustomNitro.Find(call.nitroCustomId));
    auto& owned = NitroLooksOf(player).availableNitro;
    Require(!FindEntry(owned, &IdEntry::id, look.Id), ERR_ALREADY_OWNED);
    // A look without a price is not free but not for sale.
    Require(!look.Hidden && !look.PricesResolve.empty(), ERR_NOT_FOR_SALE);
    player.Pay(PriceOf(look.PricesResolve));
    ListOf(owned).push_back({look.Id});
}

void SetNitroLook(PlayerState& player, const SetNitroCustomizationRpcParameters& call)
{
    const WebContent::CustomNitro& look = Found(player.GameData.CustomNitro.Find(call.nitroCustomId));
    NitroCustomizationDTO& looks = NitroLooksOf(player);
    Require(FindEntry(looks.availableNitro, &IdEntry::id, look.Id), ERR_NOT_OWNED);

    NitroCustomizationDTO::Used& used = WornNitroLooks(player, OwnedBike(player, call.bikeId).Id);
    // The look's type decides which of the three parts changes; the other two stay as they are.
    switch (ParseNitroCustomizationType(look.Type))
    {
    case NitroCustomizationType::FireColor: used.fireColor = look.Id; break;
    case NitroCustomizationType::TraceShape: used.traceShape = look.Id; break;
    case NitroCustomizationType::TraceColor: used.traceColor = look.Id; break;
    }
}
}

// Callers must make sure that the bike is not owned yet. It comes with its default looks and full
// nitro, but is not equipped. Nitro is filled to the level on record, which may exist already if
// the bike was lent before.
void GrantBike(PlayerState& player, const WebContent::Bikes& bike)
{
    ListOf(player.Edit(&Diff::bikes).availableBikes).push_back({bike.Id});
    LooksOf(player, bike.Id);
    WornNitroLooks(player, bike.Id);
    NitroDiff::Amount& nitro = NitroOf(player, bike.Id);
    nitro.amount = PlayerRules::NitroCapacity(player.GameData, bike.Id, nitro.levelNumber);
}

// Granting a colour twice changes nothing. It works for a bike that the player does not own, whose
// looks then wait for it.
void GrantColor(PlayerState& player, int bikeId, int colorId)
{
    FindOrAdd(LooksOf(player, bikeId).colors, &IdEntry::id, {colorId});
}

void GrantNitroLook(PlayerState& player, int lookId)
{
    FindOrAdd(NitroLooksOf(player).availableNitro, &IdEntry::id, {lookId});
}

void GrantFlag(PlayerState& player, int flagId)
{
    FindOrAdd(player.Edit(&Diff::customization).flags, &IdEntry::id, {flagId});
}

void AddGarageRules(RuleBook& rules)
{
    rules.OnSignIn(EnsureABikeToRide);
    rules.OnSignIn(EnsureAGarage);
    rules.OnSignIn(FitUpgradeLevels);
    rules.OnSignIn(GiveDefaultLooks);
    rules.Add(Calls::BikeBuy, BuyBike);
    rules.Add(Calls::BikeEquip, EquipBike);
    rules.Add(Calls::BikeUpgrade, UpgradeBike);
    rules.Add(Calls::GarageBuy, BuyGarage);
    rules.Add(Calls::NitroSetAmount, SetNitroAmount);
    rules.Add(Calls::NitroUpgradeLevel, UpgradeNitro);
    rules.Add(Calls::CustomColorBuy, BuyColor);
    rules.Add(Calls::CustomColorSet, SetColor);
    rules.Add(Calls::CustomFlagBuy, BuyFlag);
    rules.Add(Calls::CustomFlagSet, SetFlag);
    rules.Add(Calls::NitroBuyCustomization, BuyNitroLook);
    rules.Add(Calls::NitroSetCustomization, SetNitroLook);
}
}
