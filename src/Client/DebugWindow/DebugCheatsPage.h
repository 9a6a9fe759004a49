#pragma once

#include "Client/DebugWindow/DebugPage.h"
#include "Engine/Tasks/Task.h"

namespace Game
{
class AuthSystem;
class DebugCornerInfo;
class RpcCall;

/// One button for each thing that a tester wants now instead of earning it.
class DebugCheatsPage final : public DebugPage
{
    OBJECT_TYPE(DebugCheatsPage)

    void Init() override;
    void OnWorldLoaded(WorldDebugContext& world) override;
    void OnWorldUnloaded() override;

    /// The id of a room on the race track, chosen by the server; none if it gives none.
    Task<std::optional<std::string>> GetTrackRoomRequest();

private:
    static const std::vector<DebugActionEntry<DebugCheatsPage>>& Actions();

    // The actions. Those that need a world do nothing without one.

    void SkipTutorial();
    void RegenerateBikeDeliveryMission();
    void FinishBikeDeliveryMission();
    void ShowAdvertDebugger();
    void LoadAdvert();
    void AddStuntMissions();
    void StartStuntMission();
    void CompleteStuntMission();
    void CancelStuntMission();
    void NotificationPatchA() { PatchNotifications(true, 36000, 39600); }
    void NotificationPatchB() { PatchNotifications(false, 21600, 79200); }
    void ShowStunts();
    void BuyFirstStunt();
    void BuyLastStunt();
    void EquipLastStunt();
    void RestartGame();
    void OpenGarage();
    void OpenGarageStuntDemoWindow();
    void OpenGarageStuntWindow();
    void OpenNotifications();
    void OpenProfile();
    void CheckSocialLink();
    void CreateSocialLink();
    void RemoveSocialLink();
    void RebindSocialLink();
    void RestoreSocialLink();
    void TeleportToTrackedPoint();
    void SetClientVersion(int version);
    /// The misspelt name is the key of the stored input.
    void SetServerEnvronment(std::string environment);
    void ClearPlayerPrefs();
    void SetOnBike(bool isOn);
    void ShowHideDebugInfo();
    void ThrowTestException();
    void LoadTrackScene();

    void PatchNotifications(bool isAllowed, int from, int to);
    Task<> ShowStuntsAfter(RpcCall call);
    void WithSocialAccount(std::function<TaskHandle(AuthSystem&)> act);
    Task<> SignInAndAct(Ref<AuthSystem> auth, std::function<TaskHandle(AuthSystem&)> act);
    Task<> ReportTestCrash(std::string error);
    Task<> JoinTrackRoom();

    bool IsDebugInfoVisible() const;

    Ref<DebugCornerInfo> _debugCornerInfo;
    /// What was begun in the present world, and ends with it.
    DisposableGroup _disposable;
};
}
