/*
 * Carries out one typed command for a signed-in player and describes the player's state as text.
 * The table `Commands` ties a name to its argument names, its help text and a function that starts
 * the call; lookup, help and execution all read from it. `IsCommand` has to approve the words
 * before `RunCommand` gets them, because the functions index their arguments without checking.
 * Each function returns a call that `RunCommand` awaits through the session, and a result without
 * success becomes an exception with a readable reason. The describing functions only read the
 * user's parts and the game data.
 */
#include "Commands.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Session.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/Parts/UserDailyTasks.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/Parts/UserNitro.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
namespace
{
using Words = std::span<const std::string>;

int Number(const std::string& word)
{
    // Throws rather than falling back to a number, since the result decides which bike, task or
    // amount a call is about.
    const std::optional<int> number = Text::ParseInt(word);
    if (!number)
        throw std::runtime_error("Expected a whole number, found \"" + word + "\".");
    return *number;
}

std::string DescribeFailure(const Content& content, const RpcResult& result)
{
    if (result.Outcome == RpcOutcome::NotAllowed)
        return "That is not possible now; \"show\" lists what you have and what things cost.";
    if (result.Outcome == RpcOutcome::Failed)
        return "The realm did not confirm it; \"show\" tells whether it was done.";
    // The error's code is looked up in the game data. If the code is unknown or has no
    // translation, the player sees the code itself.
    const WebContent::ServerErrors* known = content.ServerErrors.Find(result.Error);
    const auto* translation = known ? known->TranslationsResolve.Translate() : nullptr;
    return "The realm refuses: " + (translation ? std::string(translation->Description) : result.Error);
}

RpcCall Exchange(User& user, Words words)
{
    // The call has to name the currency that is paid with, so the price of the wanted amount is
    // looked up first. For `500 Soft` the amount is `words[0]` and the currency bought is
    // `words[1]`.
    const std::optional<RewardMoney> cost = user.Money().TryGetExchangeFor(words[1], Number(words[0]));
    return user.Money().ExchangeAmount(cost ? cost->Code : "", words[1], Number(words[0]));
}

RpcCall Paint(User& user, Words words)
{
    // All three numbers and the part are checked before the purchase, so a mistyped word costs
    // nothing.
    const int bikeId = Number(words[0]);
    const int slot = Number(words[1]);
    const int colorId = Number(words[2]);
    if (!PlayerRules::IsPaintSlot(slot))
        throw std::runtime_error("Expected part 1, 2 or 3, found " + words[1] + ".");
    const RpcCall purchase = user.UserCustomization().BuyBikeCustomizationColor(bikeId, colorId);
    // The purchase must be finished before the colour can be set, so it is awaited here and not by
    // `RunCommand`.
    const RpcOutcome outcome = Session::Await(purchase).Outcome;
    // Buying is not allowed if the colour is owned already.
    if (outcome != RpcOutcome::Succeeded && outcome != RpcOutcome::NotAllowed)
        return purchase;
    // Returned while it may still be running; `RunCommand` awaits it and reports its outcome. A
    // purchase that failed for another reason is returned above in its place.
    return user.UserCustomization().SetBikeCustomizationColor(bikeId, slot, colorId);
}

/// Nitro has levels and a call of its own.
bool IsNitro(std::string_view slotCode)
{
    return slotCode == PlayerRules::NitroSlotCode;
}

RpcCall Upgrade(User& user, Words words)
{
    const int bikeId = Number(words[0]);
    return IsNitro(words[1]) ? user.Nitro().UpgradeNitroLevel(bikeId) : user.Bikes().UpgradeBikeSlot(bikeId, words[1]);
}

// One row of the table below. A function in `Run` may rely on getting exactly as many words as
// `Arguments` names.
struct Command
{
    std::string_view Name;
    // Names separated by single spaces. They are shown in the help and also counted by `Find`, so
    // a new argument needs its name here.
    std::string_view Arguments;
    std::string_view Purpose;
    /// Null for the command that changes nothing.
    RpcCall (*Run)(User& user, Words arguments);
};

// clang-format off
constexpr Command Commands[] = {
    {"show", "", "only show the state", nullptr},
    {"exchange", "AMOUNT MONEY", "buy that much of a currency", Exchange},
    {"buy", "BIKE", "buy a bike", [](User& user, Words words) { return user.Bikes().BuyBike(Number(words[0])); }},
    {"equip", "BIKE", "ride it", [](User& user, Words words) { return user.Bikes().EquipBike(Number(words[0])); }},
    {"upgrade", "BIKE SLOT", "raise a slot by one level", Upgrade},
    {"paint", "BIKE PART COLOUR", "paint part 1, 2 or 3, buying the colour if need be", Paint},
    {"skip", "TASK", "pay to finish a daily task",
     [](User& user, Words words) { return user.DailyTasks().SkipDailyTask(Number(words[0])); }},
    {"reward", "", "take the next daily reward",
     [](User& user, Words) { return user.DailyTasks().TakeDailyReward(user.DailyTasks().Progress().NextRewardIndex); }},
    {"rename", "NICK", "change the nickname",
     [](User& user, Words words) { return user.ProfileSettings().NickChange(words[0]); }},
};
// clang-format on

const Command* Find(Words words)
{
    for (const Command& command : Commands)
    {
        // The command's own name adds one: `BIKE PART COLOUR` gives 3, so `paint 2 1 5` with its 4
        // words fits and `paint 2 1` does not. An empty text is taken as 0 without splitting it.
        const size_t argumentCount = command.Arguments.empty() ? 0 : Text::Split(command.Arguments, ' ').size();
        if (words.size() == argumentCount + 1 && words[0] == command.Name)
            return &command;
    }
    return nullptr;
}

std::string TextOf(const Price& price)
{
    // Two parts read like `100 Soft + 5 Hard`; an empty price gives an empty text.
    std::vector<std::string> parts;
    for (const RewardMoney& part : price)
        parts.push_back(Format("{0} {1}", part.Amount, part.Code));
    return Text::Join(parts, " + ");
}

int LevelOf(User& user, int bikeId, std::string_view slotCode)
{
    // The nitro model is used without a check, so the bike must have one. `DescribeOwnedBike` asks
    // only about bikes that are bought, and slots that have a first level.
    return IsNitro(slotCode) ? user.Nitro().FindNitroModel(bikeId)->Level().Value()
                             : user.Bikes().GetBikeSlotLevelNumber(bikeId, slotCode);
}

/// Empty at the last level.
Price NextLevelPrice(User& user, int bikeId, std::string_view slotCode)
{
    if (!IsNitro(slotCode))
        return user.Bikes().GetBikeSlotLevelUpgradePrices(bikeId, slotCode);
    const WebContent::NitroProgressionSettings* next = user.Nitro().NextLevelContent(bikeId);
    // No next level means an empty price, which the caller shows by leaving out the words about
    // the next level.
    return next ? PriceOf(next->PricesResolve) : Price();
}

std::string DescribeOwnedBike(const Content& content, User& user, const WebContent::Bikes& bike)
{
    std::string text;
    for (const WebContent::BikeSlots& slot : content.BikeSlots)
    {
        // A slot without a first level for this bike does not exist on it and is skipped.
        if (!PlayerRules::FindSlotLevel(content, bike.Id, slot.Code, PlayerRules::FirstLevel))
            continue;
        const Price next = NextLevelPrice(user, bike.Id, slot.Code);
        // Gives a line such as `engine level 3, next for 500 Soft`, with the code padded to 12
        // columns.
        text += Format("      {0,-12} level {1}{2}\n", std::string(slot.Code), LevelOf(user, bike.Id, slot.Code),
                       next.empty() ? "" : ", next for " + TextOf(next));
    }
    if (const UserCustomization::Bike* looks = user.UserCustomization().FindBike(bike.Id))
        text += Format("      paint        {0} {1} {2}, out of", looks->SlotsColors.Slot1, looks->SlotsColors.Slot2,
                       looks->SlotsColors.Slot3);
    // Lists number and title of each colour on offer; the number is what `paint` expects as its
    // last word.
    for (const WebContent::BikeColorsAvailable& offer : bike.BikeAvailableColors)
        text += Format(" {0}={1}", offer.CustomColorId, std::string(offer.CustomColor()->TechTitle));
    return text + "\n";
}

std::string DescribeBikes(const Content& content, User& user)
{
    std::string text = "Bikes\n";
    for (const WebContent::Bikes& bike : content.Bikes)
    {
        const std::string name = Format("  {0,2}  {1,-12} ", bike.Id, std::string(bike.Title));
        const bool isEquipped = user.Bikes().EquippedBikeId().Value() == bike.Id;
        // Ownership is tested before `IsHidden`, so a hidden bike is listed once it is owned and
        // left out otherwise.
        if (user.Bikes().IsBikeAlreadyBought(bike.Id))
            text += name + (isEquipped ? "equipped\n" : "owned\n") + DescribeOwnedBike(content, user, bike);
        else if (!bike.IsHidden)
            text += name + "for " + TextOf(PriceOf(bike.BikePrices)) + "\n";
    }
    return text;
}

std::string TitleOf(const Content& content, const DailyTask& task)
{
    // A task without content, a title without a phrase and a phrase without a translation all end
    // as a question mark, so the list never breaks off over a missing text.
    const WebContent::Phrases* phrase = task.Content() ? content.Phrases.Find(task.Content()->Title) : nullptr;
    const auto* translation = phrase ? phrase->TranslationsResolve.Translate() : nullptr;
    return translation ? std::string(translation->Text) : "?";
}

std::string DescribeDailyTasks(const Content& content, const IUserDailyTasks& daily)
{
    std::string text =
        Format("Daily tasks, {0} of {1} points\n", daily.Progress().DailyPoints, daily.Progress().TotalPoints);
    for (const auto& [id, task] : daily.Tasks())
    {
        text += Format("  {0,2}  {1,-32} {2} of {3}, {4}\n", id, TitleOf(content, *task), task->CurrentCount(),
                       task->TargetCount(), task->Rewarded() ? "done" : "skip for " + TextOf({task->SkipPrice()}));
    }
    for (const DailyProgressItem& tier : daily.ProgressItems())
    {
        // Indexed by the numeric value of the tier's state, so the order must match the
        // enumeration, and a further state needs a further text here.
        constexpr std::array States = {"", ", ready", ", taken"};
        text += Format("      at {0} points: {1}{2}\n", tier.Content().PointsRequired,
                       TextOf({{tier.Content().MoneyType, tier.Content().MoneyAmount}}),
                       States[static_cast<size_t>(tier.State())]);
    }
    return text;
}
}

std::string DescribeCommands()
{
    std::string text;
    for (const Command& command : Commands)
        text += Format("  {0,-24}{1}\n", Format("{0} {1}", command.Name, command.Arguments), command.Purpose);
    return text;
}

bool IsCommand(Words words)
{
    return Find(words) != nullptr;
}

void RunCommand(Session& session, Words words)
{
    IUserDailyTasks& daily = session.Me().DailyTasks();
    // Tasks that are due are generated before any command, `show` included, so that `skip` and the
    // description work on the current ones.
    if (daily.TimeBeforeNextGeneration() <= 0)
        Session::Await(daily.GenerateDailyTasks());

    // Dereferenced unchecked: the words must have passed `IsCommand`.
    const Command& command = *Find(words);
    if (!command.Run)
        return;
    // The name is cut off, so `words[0]` inside a command's function is its first argument.
    const RpcResult result = Session::Await(command.Run(session.Me(), words.subspan(1)));
    if (!result.Succeeded())
        throw std::runtime_error(DescribeFailure(session.GameData(), result));
}

std::string DescribePlayer(Session& session)
{
    User& user = session.Me();
    Price balances;
    // Goes through the currencies of the game data, not through what the player holds, so a
    // balance of 0 is listed too.
    for (const WebContent::Money& money : session.GameData().Money)
        balances.push_back({money.Code, user.Money().GetAmount(money.Code)});
    return Format("{0} has {1}\n", user.Username().Value(), TextOf(balances)) +
           DescribeBikes(session.GameData(), user) + DescribeDailyTasks(session.GameData(), user.DailyTasks());
}
}
