/*
 * Keeps one route in _path and the player's place on it in _pathCurrentIndex. Entering the city
 * subscribes to the tracked position, which starts or clears the route, and to frames, on which
 * Tick moves the index forward. A timer and the bike's movement together decide when
 * OnBikePositionChanged looks for a stray. New routes come from the provider, pass through the
 * modifiers in order and are then published to the views.
 */
#include "Client/Navigation/Navigator.h"

#include "Client/Navigation/NavigationProvider.h"
#include "Client/Navigation/NavigationViewBase.h"
#include "Client/Navigation/NavigatorSettings.h"
#include "Client/Navigation/PathModifier.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_TYPE(NavigatorSettings, Asset, FIELD(MaxDistanceBetweenPoints), FIELD(PreAllocatedPointsLength),
              FIELD(DistanceToRecalculatePath), FIELD(MinTimeToRecalculatePath));
DESCRIBE_TYPE(Navigator, Component, FIELD(_navigationSettings), FIELD(_updateCurrentPointThreshold),
              FIELD(_dotComparison), FIELD(_navigationViews));

void Navigator::OnCreated()
{
    // The views below it draw in the world's coordinates.
    GetTransform().SetPosition(Vector3::Zero);
    InitializableComponentBase::OnCreated();
}

void Navigator::Init()
{
    for (const Ref<NavigationViewBase>& view : _navigationViews)
        view->Init({this}).AddTo(Disposables());
    Player()
        ->UserActiveState()
        .Subscribe([this](UserActiveState state) { OnUserActiveStateChanged(state == UserActiveState::InCity); })
        .AddTo(Disposables());
    // These subscriptions capture this but are not among Disposables(), so they have to be ended
    // here.
    AtDispose([this] { _inCity.Clear(); });
}

void Navigator::RegisterModifier(Ref<IPathModifier> modifier)
{
    _modifiers.push_back(modifier);
    // Modifiers of equal order stay in the order in which they were registered.
    std::ranges::stable_sort(_modifiers, {}, [](const Ref<IPathModifier>& each) { return each->Order(); });
}

void Navigator::OnUserActiveStateChanged(bool isInCity)
{
    // Also clears when the state is InCity again, or each handler would run twice.
    _inCity.Clear();
    if (!isInCity)
        return;
    InputParams().TrackedPosition.Subscribe([this](Vector3 position) { OnTrackedChanged(position); }).AddTo(_inCity);
    Streams::EveryFrame().Subscribe([this] { Tick(); }).AddTo(_inCity);
    Streams::Interval(_navigationSettings->MinTimeToRecalculatePath)
        .Filter([this] { return HasTarget() && Player()->IsAllWheelsGrounded().Value(); })
        .Subscribe([this] { _isTimeToRecalculate = true; })
        .AddTo(_inCity);

    // Cut to whole metres, the value changes only when the bike crosses into another metre, as
    // from 12.9 to 13.1, and not on every small movement.
    const auto wholeMetres = [this] {
        const Ref<PlayerBike> bike = Player()->Bike().Value();
        const Vector3 place = bike ? bike->GetTransform().Position() : Vector3::Zero;
        return Vector3{std::trunc(place.X), std::trunc(place.Y), std::trunc(place.Z)};
    };
    Streams::Watch(wholeMetres).Subscribe([this] { OnBikePositionChanged(); }).AddTo(_inCity);
}

void Navigator::OnTrackedChanged(Vector3 position)
{
    // HasTarget reads this field, so it is set first.
    _targetPosition = position;
    if (HasTarget())
        CalculatePath(position);
    else
        ResetPath();
}

void Navigator::ResetPath()
{
    // The index goes back before the path changes, because the change makes the views redraw from
    // this index, and an old one would lie beyond the empty route.
    _pathCurrentIndex = 0;
    _path.SetValue(&NavigationPath::Empty);
}

void Navigator::CalculatePath(Vector3 target)
{
    if (!_navigationProvider)
        return Log::Error("_navigationProvider is null! The template of the Navigator must name one.");
    // The provider reuses its path object, so the views must let go of the old route before it is
    // overwritten. If no way is found, the route stays empty.
    ResetPath();
    NavigationPath* const path = _navigationProvider->CalculatePath(Player()->WorldPosition(), target);
    if (!path)
        return;
    // The modifiers finish their work before the route is published, so subscribers do not see it
    // half done.
    for (const Ref<IPathModifier>& modifier : _modifiers)
        modifier->Process(*path);
    _path.SetValue(path);
}

void Navigator::Tick()
{
    const NavigationPath& path = *_path.Value();
    if (!path.IsValid())
        return;
    _currentPathPoint = path.PointAt(_pathCurrentIndex);
    const Vector3 next = path.PointAt(_pathCurrentIndex + 1);
    // With a threshold of 0 and Less, take a segment from 0 to 10 on one axis: at 4 the way to its
    // end still points forward and the cosine is 1; at 12 it points back, the cosine is -1 and the
    // segment is passed.
    const float cosine = Dot((next - Player()->WorldPosition()).Normalized(), (next - _currentPathPoint).Normalized());
    const bool hasPassed = _dotComparison == DotComparisons::Greater ? cosine > _updateCurrentPointThreshold
                                                                     : cosine < _updateCurrentPointThreshold;
    if (!hasPassed)
        return;

    // The route ends at its last point: with three points, index 1 goes on and index 2 resets it.
    if (++_pathCurrentIndex >= path.Count() - 1)
        return ResetPath();
    _currentPathPoint = next;
    _pathCurrentIndexChanged.Execute(_pathCurrentIndex);
}

void Navigator::OnBikePositionChanged()
{
    // The order matters: the flag is used up only when there is a target and a bike, and otherwise
    // waits for a later metre.
    if (!HasTarget() || !Player()->Bike().Value() || !std::exchange(_isTimeToRecalculate, false))
        return;
    if (Distance(Player()->WorldPosition(), _currentPathPoint) > _navigationSettings->DistanceToRecalculatePath)
        CalculatePath(_targetPosition);
}
}
