#pragma once

#include "Client/Navigation/NavigationPath.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class INavigationProvider;
class IPathModifier;
class IPlayer;
class NavigationViewBase;
class NavigatorSettings;

struct NavigatorParams
{
    /// Where the player wants to go: the present place first, and zero for none.
    Observable<Vector3> TrackedPosition;
    Ref<IPlayer> Player;
};

enum class DotComparisons
{
    Less,
    Greater,
};
DESCRIBE_ENUM(DotComparisons, Less, Greater)

/// Keeps the route from the player to the tracked place while he is in the city: it follows him along it, and finds a
/// new one when he strays. Its provider and its modifiers are components of the same object.
class Navigator final : public InitializableComponent<NavigatorParams>
{
    GAME_COMPONENT(Navigator, NavigatorParams)

    /// Never null, and `Empty` between any two routes. The next route overwrites the object: copy what you keep.
    const ReadOnlyProperty<const NavigationPath*>& Path() const { return _path; }
    /// The point of the route that the player has passed last.
    int PathCurrentIndex() const { return _pathCurrentIndex; }
    /// Fires at each point that the player passes, but not for the 0 with which a route begins.
    Observable<int> PathCurrentIndexChanged() const { return _pathCurrentIndexChanged; }
    Ref<IPlayer> Player() const { return InputParams().Player; }

    void CalculatePath(Vector3 target);
    void ResetPath();

    void SetNavigationProvider(Ref<INavigationProvider> provider) { _navigationProvider = provider; }
    void RegisterModifier(Ref<IPathModifier> modifier);
    void UnregisterModifier(Ref<IPathModifier> modifier) { std::erase(_modifiers, modifier); }

private:
    void OnCreated() override;
    void Init() override;
    void OnUserActiveStateChanged(bool isInCity);
    void OnTrackedChanged(Vector3 position);
    void Tick();
    void OnBikePositionChanged();
    bool HasTarget() const { return !Approximately(_targetPosition, Vector3::Zero); }

    Ref<NavigatorSettings> _navigationSettings;
    /// The player has passed a segment when the cosine between it and his way to its end compares so with this.
    float _updateCurrentPointThreshold = 0;
    DotComparisons _dotComparison = DotComparisons::Less;
    /// What shows the route in the world.
    std::vector<Ref<NavigationViewBase>> _navigationViews;

    Ref<INavigationProvider> _navigationProvider;
    /// Sorted by their order.
    std::vector<Ref<IPathModifier>> _modifiers;
    ReactiveProperty<const NavigationPath*> _path{&NavigationPath::Empty};
    int _pathCurrentIndex = 0;
    ReactiveCommand<int> _pathCurrentIndexChanged;
    Vector3 _targetPosition;
    /// It outlasts its route, so that a player who leaves the target again gets a new one.
    Vector3 _currentPathPoint;
    bool _isTimeToRecalculate = false;
    DisposableGroup _inCity;
};
}
