#pragma once

#include "Shared/User/Parts/UserStuntChecks.h"

namespace Game
{
using StuntCheck = UserStuntChecks::StuntCheck;

/// The stunt check that is being tried, and how far the rider has come in its sequence.
class StuntCheckModel final : public Object
{
public:
    /// Null until the rider has been to one.
    const std::shared_ptr<StuntCheck>& MetaModel() const { return _metaModel; }
    /// Fires after each `Load`.
    Observable<> Loaded() const { return _loaded; }
    /// The index of the last stunt of the sequence that is done; -1 for none. It lasts from jump to jump.
    const ReadOnlyProperty<int>& CompletedIndex() const { return _completedIndex; }
    bool IsSequenceDone() const;
    /// The code of the stunt to do next; empty without a check.
    std::string RequiredStunt() const;

    // Which of the two strips of the display is shown.
    const ReadOnlyProperty<bool>& AirPanelState() const { return _airPanelState; }
    const ReadOnlyProperty<bool>& GroundPanelState() const { return _groundPanelState; }

    /// Begins the check's present sequence from its first stunt.
    void Load(std::shared_ptr<StuntCheck> metaModel);
    void IncrementIndex() { _completedIndex.SetValue(_completedIndex.Value() + 1); }
    void SetAirPanelState(bool isShown) { _airPanelState.SetValue(isShown); }
    void SetGroundPanelState(bool isShown) { _groundPanelState.SetValue(isShown); }

private:
    std::shared_ptr<StuntCheck> _metaModel;
    ReactiveCommand<> _loaded;
    ReactiveProperty<int> _completedIndex{-1};
    ReactiveProperty<bool> _airPanelState;
    ReactiveProperty<bool> _groundPanelState;
};
}
