#pragma once

#include "Client/Tutorial/TutorialSystemParams.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Initializable.h"
#include "Runtime/Made.h"

namespace Game
{
class TutorialGuide;
class TutorialHardHandlerBase;
class TutorialSoftHandlerBase;

/// Leads a new player through the first rides and purchases, one step after another, and explains the rest when it is
/// first met. What other systems ask of it is the `TutorialGate`. docs/tutorial.md tells how a step is written.
class TutorialSystem final : public Initializable<TutorialSystemParams>
{
    INITIALIZABLE(TutorialSystem, TutorialSystemParams)

    TutorialSystem();
    ~TutorialSystem() override;

    /// Whether the server knows the player from an earlier tutorial, which stands for this one.
    bool IsOldUser() const;
    /// True from when the hints begin to wait until one of them has been shown.
    const ReadOnlyProperty<bool>& IsSoftTutorActive() const { return _isSoftTutorActive; }
    /// Has the server store every step as done, and opens all gates, also where the server does not answer.
    Task<> SkipTutorial();

private:
    void Init() override;
    void AddSteps();
    Task<> ActivateSoftTutorial(TutorialSoftHandlerBase& hint);
    Task<> ActivateHardTutorial();
    Task<> PlaySteps();
    TutorialHardHandlerBase* NextStep() const;
    void FinishTutorial();

    Made<TutorialGuide> _guide;
    /// In the order in which they are played.
    std::vector<std::unique_ptr<TutorialHardHandlerBase>> _hardHandlers;
    std::vector<std::unique_ptr<TutorialSoftHandlerBase>> _softHandlers;
    ReactiveProperty<bool> _isSoftTutorActive;
    DisposableSlot _chain;
};
}
