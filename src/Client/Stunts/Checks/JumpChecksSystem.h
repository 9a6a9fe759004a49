#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Engine
{
class Transform;
}

namespace Game
{
class Content;
class IAnalytics;
class IPlayer;
class JumpCheckAreaSceneContent;
class JumpCheckSceneContent;
class MarkerPointTracker;
class UserJumpChecks;

struct JumpChecksSystemParams
{
    std::vector<Ref<JumpCheckSceneContent>> JumpChecks;
    std::vector<Ref<JumpCheckAreaSceneContent>> JumpCheckAreas;
    Ref<IPlayer> Player;
    UserJumpChecks& UserChecks;
    const Game::Content& Content;
    IAnalytics& Analytics;
    Ref<Transform> Camera;
    Ref<Game::MarkerPointTracker> MarkerPointTracker;
    /// While it says no, nothing is shown.
    std::function<bool()> IsAllowed;
};

/// Shows the jump checks that have areas left, and has each area paid once when the own bike flies through it.
class JumpChecksSystem final : public Object
{
public:
    /// Seconds between two looks at where the rider is.
    static constexpr float JumpCheckTimeInterval = 0.5f;

    /// Hides all until `RestartSystem`.
    explicit JumpChecksSystem(JumpChecksSystemParams params);
    /// Shows the checks that are allowed and not yet complete, as soon as the player has a bike.
    void RestartSystem();
    void Dispose();

    /// Those that are shown.
    std::vector<Ref<JumpCheckSceneContent>> ActiveChecks() const;
    /// Null if the world has none of that code.
    Ref<JumpCheckSceneContent> GetCheckByCode(std::string_view code) const;
    /// Fires once the server has paid for an area.
    Observable<> OnPlayerEntered() const { return _onPlayerEntered; }

private:
    void OnBikeReady();
    void Tick() const;
    Task<> CompleteArea(std::string code, int order);

    bool IsCheckVisible(const std::string& code) const;
    bool IsAreaVisible(const JumpCheckAreaSceneContent& area) const;
    void RefreshCheck(JumpCheckSceneContent& check) const;
    /// Those that are left, or none of them.
    void ShowAreas(const JumpCheckSceneContent& check, bool isShown) const;
    void HideWhatIsDone() const;

    const JumpChecksSystemParams _params;
    ReactiveCommand<> _onPlayerEntered;
    DisposableSlot _bikes;
    DisposableGroup _bikeDisposable;
    DisposableGroup _calls;
};
}
