/*
 * Turns a list of mark sources into live marks, filed by kind and in a grid of cells. Init drops
 * the ignored kinds, joins the change streams of the others and fills the map once. Later changes
 * are gathered until the end of the frame, then the outdated marks are removed and the gaps filled
 * from the sources. The queries read the same two stores, so adding and removing must keep both in
 * step.
 */
#include "Client/UI/Map/MapBase.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/IMission.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Map/MapMarkFactory.h"
#include "Client/UI/Map/MapUtilities.h"
#include "Engine/Reactive/Streams.h"

#include <unordered_set>

namespace Game
{
DESCRIBE_DERIVED(MapBase, Component, FIELD(_shelf), FIELD(_cellSize), FIELD(_borderCellsCount), FIELD(_ignoreMarkers));

namespace
{
struct Change
{
    /// An index of `_kinds`; none if a mark has only moved.
    std::optional<size_t> Kind;
    std::string Code;
};
}

void MapBase::Init()
{
    // With the defaults, 20 metres a cell and 20 cells to each side, the square around a cell is
    // 41 cells or 820 metres wide.
    _grid = {_cellSize, _borderCellsCount};
    // Moves join the same batch without a kind: they remove and add nothing, but still make the
    // frame's end announce an update.
    std::vector<Observable<Change>> changes{_markMoved.Map([] { return Change(); })};
    for (const MapMarkSource& source : InputParams().Sources)
    {
        if (std::ranges::count(_ignoreMarkers, source.Kind) > 0)
            continue;
        // The index is captured rather than a pointer, because `_kinds` may move its elements
        // while it grows.
        changes.push_back(
            source.Changed.Map([kind = _kinds.size()](const std::string& code) { return Change{kind, code}; }));
        _kinds.push_back({source});
    }

    const auto catchUp = [this](const std::vector<Change>& batch) {
        // All removals come before any adding, and a kind is enumerated once however many of its
        // codes changed. A changed code is thus made anew, while one that its source no longer
        // lists stays away.
        std::vector<bool> isStale(_kinds.size());
        for (const Change& change : batch)
            if (change.Kind)
            {
                Remove(_kinds[*change.Kind], change.Code);
                isStale[*change.Kind] = true;
            }
        for (size_t kind = 0; kind < _kinds.size(); ++kind)
            if (isStale[kind])
                AddMissing(_kinds[kind]);
        _marksUpdated.Execute();
    };
    Streams::Merge(changes).BatchAtEndOfFrame().Subscribe(catchUp).AddTo(Disposables());
    if (Client().Tutorial)
        Client().Tutorial->ObserveMapRedraw().Subscribe([this] { FillMarks(); }).AddTo(Disposables());
    // Each mark is taken out and disposed before the kinds that hold it are cleared.
    AtDispose([this] {
        for (Kind& kind : _kinds)
            Remove(kind, "");
        _kinds.clear();
    });
    FillMarks();
}

void MapBase::FillMarks()
{
    for (Kind& kind : _kinds)
    {
        Remove(kind, "");
        AddMissing(kind);
    }
    _marksUpdated.Execute();
}

void MapBase::AddMissing(Kind& kind)
{
    if (Client().Tutorial && !Client().Tutorial->IsAllowedOnStep(kind.Source.TutorialGate))
        return;
    // Codes that were there before the pass are skipped. The set does not grow during the loop, so
    // two new marks may share a code.
    std::unordered_set<std::string> present;
    for (const FiledMark& filed : kind.Marks)
        present.insert(filed.Code);

    MapSurface surface = Surface();
    surface.Type = _mapType;
    const MapMarkFactory factory(*Client().TemplatePool, surface, _shelf.Get());
    for (const WantedMapMark& wanted : kind.Source.Enumerate())
    {
        if (present.contains(wanted.Code))
            continue;
        const Ref<MapMarkBase> mark = &wanted.Create(factory);
        kind.Marks.push_back({wanted.Code, mark});
        _grid.AddView(mark);
        // The position is updated before the mark is filed again, and the signal comes last, so
        // that listeners find both done.
        const auto move = [this, mark](Vector3 position) {
            mark->UpdatePosition(position);
            _grid.Refile(mark);
            _markMoved.Execute();
        };
        // The subscription belongs to the mark and ends when its disposables do, not with the map.
        wanted.Moved.Subscribe(move).AddTo(mark->Disposables());
    }
}

void MapBase::Remove(Kind& kind, const std::string& code)
{
    // An empty code matches every mark of the kind. The grid lets go of a mark before it is
    // disposed.
    std::erase_if(kind.Marks, [&](const FiledMark& filed) {
        if (!code.empty() && filed.Code != code)
            return false;
        _grid.RemoveView(filed.Mark);
        if (filed.Mark)
            filed.Mark->Dispose();
        return true;
    });
}

MapMarks MapBase::Marks() const
{
    MapMarks marks;
    for (const Kind& kind : _kinds)
        for (const FiledMark& filed : kind.Marks)
            marks.emplace_back(*filed.Mark);
    return marks;
}

MapMarks MapBase::GetMarksOfType(std::initializer_list<MapMarkType> kinds) const
{
    MapMarks marks;
    for (const MapMarkType wanted : kinds)
        for (const Kind& kind : _kinds)
            if (kind.Source.Kind == wanted)
                for (const FiledMark& filed : kind.Marks)
                    marks.emplace_back(*filed.Mark);
    return marks;
}

MapMarks MapBase::GetTrackedMarks() const
{
    const int amount = GetTrackedMarksRequiredAmount();
    MapMarks marks;
    // Marks are taken in source order until the amount is reached: with three tracked marks in a
    // FastTrack mission, the first two are returned.
    for (const Kind& kind : _kinds)
        for (const FiledMark& filed : kind.Marks)
            if (filed.Mark->IsTracked() && std::ssize(marks) < amount)
                marks.emplace_back(*filed.Mark);
    return marks;
}

int MapBase::GetTrackedMarksRequiredAmount() const
{
    // Without a running mission a single mark is enough; mission types not named below set no
    // limit.
    if (!Surface().Missions || !Surface().Missions->CurrentActiveMission())
        return 1;
    using enum MissionType;
    switch (Surface().Missions->CurrentActiveMission()->Type())
    {
    case Follow:
    case Stunt:
    case EventMastery:
    case EventRaceCity:
    case EventRaceTrack:
    case BikeDelivery:
    case CampaignFollow:
    case CampaignStunt: return 1;
    case FastTrack: return 2;
    default: return std::numeric_limits<int>::max();
    }
}

MapMarks MapBase::GetVisibleMarks() const
{
    const Ref<IPlayer> player = Surface().Player;
    return player && player->Bike().Value() ? GetVisibleMarks(CellOf(player->WorldPosition())) : Marks();
}

MapMarks MapBase::GetVisibleMarks(Vector2Int cell) const
{
    MapMarks marks;
    for (const Ref<MapMarkBase>& mark : _grid.GetViewsInNeighbourCells(cell))
        marks.emplace_back(*mark);
    return marks;
}

MapMarkHandle MapBase::SelectPoint(const std::string& code) const
{
    const MapMarks marks = Marks();
    // The search and the loop use one snapshot. If nothing is found, each mark is compared with an
    // empty handle.
    const MapMarkHandle found = MapUtilities::GetCodeInitialMark(code, marks);
    for (const MapMarkHandle& mark : marks)
        mark->SetSelected(mark == found);
    return found;
}
}
