#include "Client/UI/MapWindow/MapMissionsScroller.h"

#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Player/Bike/IPlayer.h"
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
              FIELD(_audioSelectElementInDropdown), FIELD(_scroller), FIELD(_missionListItem), FIELD(_eventItem),
              FIELD(_empty));

namespace
{
constexpr const char* OrderLocalizationKeys[] = {"map_questtab_sorting_distance", "map_questtab_sorting_reward",
                                                 "map_questtab_sorting_lifetime"};

/// The less, the sooner it comes.
double RankOf(const MapActivityEntry& entry, MapListOrder order, Vector3 player)
{
    switch (order)
    {
    case MapListOrder::HighestReward: return entry.Offer.BaseReward ? -entry.Offer.BaseReward->Amount : 0;
    case MapListOrder::Expiring:
        if (entry.Event)
            return CountdownOf(*entry.Event);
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
    for (const MapActivityEntry& entry : entries)
        ranks.emplace_back(entry.Activity->ID() != trackedId, RankOf(entry, order, player), ranks.size());
    std::ranges::sort(ranks);

    std::vector<MapActivityEntry> sorted;
    for (const auto& [isOther, rank, index] : ranks)
        sorted.push_back(std::move(entries[index]));
    return sorted;
}

void MapMissionsScroller::Init()
{
    LanguageProvider::LanguageChanged().StartWith().Subscribe([this] { TranslateOrders(); }).AddTo(Disposables());
    _sortingDropdown->Changed()
        .Subscribe([this] {
            RestartSafe(_audioSelectElementInDropdown);
            Rebuild(0);
        })
        .AddTo(Disposables());
    Streams::Watch([this] { return _sortingDropdown->IsOpen(); })
        .Skip(1)
        .Subscribe([this] { RestartSafe(_audioOpenOrCloseDropdown); })
        .AddTo(Disposables());

    _scroller->Recycling()
        .Subscribe([](const Ref<ListCell>& cell) { cell.As<BoundListCell>()->Dispose(); })
        .AddTo(Disposables());
    _scroller->SetSource(Ref<MapMissionsScroller>(this));
    InputParams()
        .Changed.Merge(LanguageProvider::LanguageChanged())
        .SampleAtEndOfFrame()
        .Subscribe([this] { Rebuild(_scroller->ScrollFraction()); })
        .AddTo(Disposables());
    Rebuild(0);
    AtDispose([this] {
        _sortingDropdown->Close();
        _scroller->Unload();
        _entries.clear();
    });
}

void MapMissionsScroller::TranslateOrders()
{
    std::vector<std::string> options;
    for (const char* key : OrderLocalizationKeys)
        options.push_back(Client().LocalizationSystem->Translate(key).value_or(key));
    _sortingDropdown->SetOptions(std::move(options));
}

void MapMissionsScroller::Rebuild(float place)
{
    const MapSurface& surface = InputParams().Surface;
    _entries = Sorted(InputParams().Activities(), static_cast<MapListOrder>(_sortingDropdown->Value()),
                      surface.Player->WorldPosition(), surface.Tracker->TrackedPointCode().Value());
    _empty->SetActive(_entries.empty());
    _scroller->Reload(place);
}

void MapMissionsScroller::ScrollTo(const std::string& activityId)
{
    constexpr float Seconds = 0.2f;
    const auto found =
        std::ranges::find(_entries, activityId, [](const MapActivityEntry& entry) { return entry.Activity->ID(); });
    if (found != _entries.end())
        _scroller->JumpTo({.DataIndex = static_cast<int>(found - _entries.begin()), .Seconds = Seconds});
}

const MissionListItem& MapMissionsScroller::TemplateOf(const MapActivityEntry& entry) const
{
    return entry.Event ? static_cast<const MissionListItem&>(*_eventItem) : *_missionListItem;
}

float MapMissionsScroller::GetCellViewSize(int dataIndex)
{
    return TemplateOf(_entries[dataIndex]).GetRect().Height();
}

ListCell& MapMissionsScroller::GetCellView(RecyclingList& list, int dataIndex)
{
    const MapActivityEntry& entry = _entries[dataIndex];
    MissionListItem& row = list.TakeCell(TemplateOf(entry));
    row.SetData(entry, InputParams().Surface);
    row.DetailsClicked()
        .Subscribe([this, event = entry.Event] { _eventDetailsClicked.Execute(event); })
        .AddTo(row.Disposables());
    return row;
}
}
