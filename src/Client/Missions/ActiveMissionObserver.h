#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
class IMission;
class IWindowManager;

/// Holds the one mission that may run at a time. A system asks `HasActiveMission` before it offers one, and registers
/// the one that it starts.
class ActiveMissionObserver final : public Object
{
public:
    explicit ActiveMissionObserver(Ref<IWindowManager> windows) : _windows(windows) {}

    /// Registered until the handle is disposed, or another takes its place; after that the handle does nothing.
    /// `drop` abandons the mission.
    [[nodiscard]] Disposable SetActiveMission(std::shared_ptr<IMission> mission, std::function<void()> drop);
    const std::shared_ptr<IMission>& CurrentActiveMission() const { return _mission; }
    /// Does nothing while none is registered.
    void DropActiveMission() const;

    /// Whether the player is busy: with a mission, with choosing one of a campaign, or with the window of a failure.
    bool HasActiveMission() const;
    /// The key of what a busy player is told who tries to begin something else.
    const char* RefusalPhrase() const;
    /// Tells only whether a mission is registered.
    const ReadOnlyProperty<bool>& HasActiveMissionReactive() const { return _hasActiveMission; }
    /// Whether a mission other than that one is registered: now, and at each change. It is what greys a start point.
    Observable<bool> IsBusyWithOtherThan(std::string missionId) const;

    bool IsSelectingCampaignMission() const { return _isSelectingCampaignMission; }
    void SetSelectingCampaignMission(bool isSelecting) { _isSelectingCampaignMission = isSelecting; }

private:
    void Register(std::shared_ptr<IMission> mission, std::function<void()> drop);

    Ref<IWindowManager> _windows;
    std::shared_ptr<IMission> _mission;
    std::function<void()> _drop;
    /// Counts the changes, so that a handle can tell whether its registration still stands.
    ReactiveProperty<int> _registration;
    ReactiveProperty<bool> _hasActiveMission;
    bool _isSelectingCampaignMission = false;
};
}
