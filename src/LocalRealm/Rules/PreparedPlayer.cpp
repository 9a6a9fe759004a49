#include "LocalRealm/Rules/PreparedPlayer.h"

#include "LocalRealm/Rules/RuleBook.h"

namespace LocalRealm
{
DESCRIBE(PreparedPlayer, FIELD(Soft), FIELD(Hard), FIELD(Likes), FIELD(Bikes), FIELD(IsTutorialDone),
         FIELD(HasChosenNickname));

namespace
{
/// Each with the progress that completes it.
constexpr std::pair<const char*, int> TutorialSteps[] = {
    {"GARAGE_EXIT", 2},     {"CITY_DELIVERY", 2},      {"CITY_NITRO", 1},
    {"CITY_SPEEDCHECK", 1}, {"GARAGE_SLOTUPGRADE", 1}, {"GARAGE_BACKUPGRADE", 1},
    {"CITY_BIKE", 1},       {"CITY_BIKECOLLECT", 1},   {"GARAGE_BIKEBUY", 1}};
constexpr const char* TutorialHints[] = {"HINT_CANCELMISSION", "HINT_CAREFULCHASE",  "HINT_COLLECTABLE",
                                         "HINT_COLLECTOR",     "HINT_CUSTOMIZATION", "HINT_FASTDRIVING",
                                         "HINT_FLIGHT",        "HINT_HEATING",       "HINT_SPEEDCHECK",
                                         "HINT_STUNTMAKER",    "HINT_UPGRADE"};

void SetBalance(PlayerState& player, const std::string& moneyCode, std::optional<int> amount)
{
    if (amount)
        FindOrAdd(player.Edit(&Diff::money).money, &MoneyDiff::Money::code, {moneyCode}).amount = *amount;
}

void CompleteTutorial(TutorialDiff& tutorial)
{
    for (const auto& [code, total] : TutorialSteps)
        ListOf(tutorial.hardSteps).push_back({code, total});
    for (const char* code : TutorialHints)
        ListOf(tutorial.softSteps).push_back({code, true});
}
}

void PreparedPlayer::ApplyTo(PlayerState& player) const
{
    const auto& codes = player.GameData.UiSettings;
    SetBalance(player, codes->SoftMoneyCode, Soft);
    SetBalance(player, codes->HardMoneyCode, Hard);
    SetBalance(player, codes->LikeMoneyCode, Likes);
    for (const int bikeId : Bikes)
    {
        if (!player.OwnsBike(bikeId))
            GrantBike(player, player.GameData.Bikes.At(bikeId));
        player.Edit(&Diff::bikes).equippedBikeId = bikeId;
    }
    player.Edit(&Diff::profile).hasNickBeenChanged = HasChosenNickname;
    if (IsTutorialDone)
        CompleteTutorial(player.Edit(&Diff::tutorial));
}
}
