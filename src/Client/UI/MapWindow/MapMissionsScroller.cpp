/*
 * Keeps the list of missions and events sorted and up to date. Opening, a new sort order, a change
 * of the activities and a change of language all end in `Rebuild`, which fetches the activities
 * anew, sorts them by the dropdown's choice and fills the rows. Nothing is patched in place, so
 * the rows are always the result of the last rebuild.
 */
#include "Client/UI/MapWindow/MapMissionsScroller.h"

#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Map/MapEventPointMark.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/DropDown.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Shared/User/IMapActivity.h"
#include "WebContent/LanguageProvider.h"

namespace Game
{
DESCRIBE_TYPE(MapMissionsScroller, Component, FIELD(_sortingDropdown), FIELD(_audioOpenOrCloseDropdown),
              FIELD(_audioSelectElementInDropdown), FIELD(_rows), FIELD(_eventItem), FIELD(_empty));

namespace
{
// The dropdown's index is cast to `MapListOrder`, so these keys must stand in the order of that
// enum's values.
constexpr const char* OrderLocalizationKeys[] = {"map_questtab_sorting_distance", "map_questtab_sorting_reward",
                                                 "map_questtab_sorting_lifetime"};

/// The less, the sooner it comes.
double RankOf(const MapActivityEntry& entry, MapListOrder order, Vector3 player)
{
    switch (order)
    {
    // Negated, as the lowest rank comes first: a reward of 500 ranks at -500, before one of 200 at
    // -200. An entry without a reward gets 0 and follows them.
    case MapListOrder::HighestReward: return entry.Offer.BaseReward ? -entry.Offer.BaseReward->Amount : 0;
    case MapListOrder::Expiring:
        if (entry.Event)
            return CountdownOf(*entry.Event);
        // What never expires ranks at infinity, so lives of 90, none and 30 come out as 30, 90,
        // none.
        return entry.Offer.LifeSeconds.value_or(0) > 0 ? *entry.Offer.LifeSeconds
                                                       : std::numeric_limits<double>::infinity();
    default: return Distance(player, entry.Activity->Position());
    }
}
}

std::vector<MapActivityEntry> Sorted(std::vector<MapActivityEntry> entries, MapListOrder order, Vector3 player,
                                     const std::optional<std::string>& trackedId)
{
    // Taken once, as they change while the list is sorted.
    std::vector<std::tuple<bool, double, size_t>> ranks;
    // False sorts before true, so the tracked entry leads whatever the order. The index comes
    // last: it keeps entries of equal rank in their incoming order and tells which one to move.
    // Distances of 40, 10 and 25 with the third tracked give 25, 10, 40.
    for (const MapActivityEntry& entry : entries)
        ranks.emplace_back(entry.Activity->ID() != trackedId, RankOf(entry, order, player), ranks.size());
    std::ranges::sort(ranks);

    std::vector<MapActivityEntry> sorted;
    // Each index occurs once in the ranks, so no entry is moved from twice.
    for (const auto& [isOther, rank, index] : ranks)
        sorted.push_back(std::move(entries[index]));
    return sorted;
}

void MapMissionsScroller::Init()
{
    // `StartWith` fires at once, so the dropdown has its options before the first rebuild reads
    // its value.
    LanguageProvider::LanguageChanged().StartWith().Subscribe([this] { TranslateOrders(); }).AddTo(Disposables());
    _sortingDropdown->Changed()
        .Subscribe([this] {
            RestartSafe(_audioSelectElementInDropdown);
            Rebuild(0);
        })
        .AddTo(Disposables());
    // The first value is only the state found at the start; skipping it keeps the sound for real
    // openings and closings.
    Streams::Watch([this] { return _sortingDropdown->IsOpen(); })
        .Skip(1)
        .Subscribe([this] { RestartSafe(_audioOpenOrCloseDropdown); })
        .AddTo(Disposables());

    _rows.SetTemplates(
        [this](const MapListRow& row) { return row.Entry.Event ? Ref<const MissionListItem>(_eventItem) : nullptr; });
    // The language counts as a change too, because the rows hold texts that were already
    // translated.
    const Observable<> changed = InputParams().Changed.Merge(LanguageProvider::LanguageChanged());
    // Sampling gathers several changes in one frame into a single rebuild. It keeps the scroll
    // position, whereas a new sort order goes back to 0.
    BetweenClicks(changed.SampleAtEndOfFrame(), GetSceneObject())
        .Subscribe([this] { Rebuild(_rows.ScrollFraction()); })
        .AddTo(Disposables());
    Rebuild(0);
    // The rows are a member and not in `Disposables`, so they have to be disposed by hand.
    AtDispose([this] {
        _sortingDropdown->Close();
        _rows.Dispose();
    });
}

void MapMissionsScroller::TranslateOrders()
{
    std::vector<std::string> options;
    for (const char* key : OrderLocalizationKeys)
        options.push_back(Client().LocalizationSystem->TextOf(key));
    _sortingDropdown->SetOptions(std::move(options));
}

// `place` is the scroll fraction at which the new list opens.
void MapMissionsScroller::Rebuild(float place)
{
    const MapSurface& surface = InputParams().Surface;
    std::vector<MapListRow> rows;
    for (MapActivityEntry& entry :
         Sorted(InputParams().Activities(), static_cast<MapListOrder>(_sortingDropdown->Value()),
                surface.Player->WorldPosition(), surface.Tracker->TrackedPointCode().Value()))
        rows.push_back({std::move(entry), surface});
    _empty->SetActive(rows.empty());
    _rows.Init(std::move(rows), place);
}

// Searches the rows as last sorted, so the index found fits the order on the screen. An id that is
// not in the list leaves the scroll position alone.
void MapMissionsScroller::ScrollTo(const std::string& activityId)
{
    const std::vector<MapListRow>& rows = _rows.Models();
    const auto found =
        std::ranges::find(rows, activityId, [](const MapListRow& row) { return row.Entry.Activity->ID(); });
    if (found != rows.end())
        _rows.RushTo(static_cast<int>(found - rows.begin()));
}
}
