#pragma once

#include "Client/LocalStorage/ControlSettingsData.h"
#include "Client/LocalStorage/GraphicRules.h"
#include "Client/LocalStorage/SettingsAnalyticHelper.h"
#include "Engine/Tasks/TaskHandle.h"
#include "Runtime/SavableValue.h"

#include <deque>
#include <unordered_map>

namespace Game
{
class LocalDataStorageDefaultData;

struct GraphicSettingsData
{
    RECORD(GraphicSettingsData)

    GraphicSettingsType SettingsType = GraphicSettingsType::None;
};

/// What the player has made in a timed event.
struct EventScoreData
{
    RECORD(EventScoreData)

    std::string UserId;
    /// The id of the event's run, which is the same for all players.
    std::string EventUUID;
    int Score = 0;
};

/// A timed event whose result the player waits for.
struct EventClaimData
{
    RECORD(EventClaimData)
    bool operator==(const EventClaimData&) const = default;

    std::string UserId;
    /// The `Id` of the row in `EventEntries`.
    int EventId = 0;
    std::string EventUUID;
    /// The later of two claims has the higher one.
    int Number = 0;
};

/// The player's choices that stay on this device.
class LocalDataSettings
{
public:
    explicit LocalDataSettings(const LocalDataStorageDefaultData& defaults);

    /// Throws `std::out_of_range` for `None`.
    const SavableValue<ControlSettingsData>& ControlSetting(ControlUIElementType type) const;
    void SaveControlSetting(ControlUIElementType type, float anchoredX, float anchoredY, float size);
    /// Controls without a default layout keep theirs.
    void LoadControlDefaultSettings();
    bool HaveControlsSettingsChanged() const;
    /// The preset that the rules choose for this device. Also stores whether they allow the high one.
    GraphicSettingsType GetGraphicSettingsType();

    /// Lets the settings report what the player has changed. `notifications` must outlive them.
    void ReportChangesTo(Ref<IAnalytics> analytics, const UserNotifications& notifications);
    /// Notes the present settings, as the menu opens.
    void SetStartAnalyticData();
    /// Reports what was changed since `SetStartAnalyticData`, as the menu closes.
    void TrySendSettingsChangedAnalytic(SettingsShowingPlace placeFrom) const;

    SavableValue<bool> MusicEnabled;
    SavableValue<bool> AmbientEnabled;
    SavableValue<bool> BikeSfxEnabled;
    SavableValue<std::string> Nickname;
    SavableValue<std::string> Gender;
    SavableValue<GraphicSettingsData> GraphicSettings;
    SavableValue<bool> EnableHighGraphicPreset;
    SavableValue<ControlType> ControlsType;
    /// One for each control, in the order of their types.
    std::deque<SavableValue<ControlSettingsData>> Controllers;

private:
    Ref<const LocalDataStorageDefaultData> _defaults;
    std::optional<SettingsAnalyticHelper> _analyticHelper;
};

class RuntimeLocalData
{
public:
    RuntimeLocalData();

    /// Notes an event whose result the player waits for. Ask the server for it once this has ended: if the game is
    /// killed after that, the next one asks again.
    Engine::TaskHandle ClaimEvent(const EventClaimData& claim);
    void DropEventClaim(std::string_view eventUUID);
    void SaveCampaignPosition(int campaignId, float position) { CampaignsPosition[campaignId] = position; }

    /// Stored, so that an event is not begun anew after the game was closed.
    SavableValue<bool> StartedMassDelivery;
    /// The score in the latest event, so that its points do not begin anew either.
    SavableValue<EventScoreData> EventScore;
    /// Until the result is shown: who has asked may be paid, and a game that is killed leaves it to the next to tell.
    /// The oldest comes first, and makes room when there are too many.
    std::vector<EventClaimData> EventClaims;
    /// How far each campaign's mission list is scrolled; for this run only.
    std::unordered_map<int, float> CampaignsPosition;

private:
    void Keep(const EventClaimData& claim);
};

class LocalDataStorage : public Object
{
public:
    LocalDataStorage();

    LocalDataSettings Settings;
    RuntimeLocalData Runtime;
};
}
