#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/UserDiffHandler.h"
#include "Shared/User/UserParts.h"

namespace Game
{
class Content;
class IAdvertSystem;
class IServerTimeSystem;
class IUserPart;

/// The player's server-owned state. It is loaded once and then changes only by the diffs that `UserDiffHandler` brings.
/// Include "Shared/User/Parts/UserX.h" for each part you use.
class User final : public Object, public IDiffReceiver
{
public:
    /// All that it is given must outlive it. Without an advert system no advert is ever ready.
    User(std::string userId, UserDiffHandler& client, const Content& content, IAdvertSystem* advertSystem,
         const IServerTimeSystem& serverTimeSystem);
    ~User() override;

    /// Loads the stored documents. A broken one is logged and leaves its part empty.
    Task<> Initialize();
    /// Calls back at once. It fails unless the documents could be read and that of the money is among them: playing
    /// on would show a player's bikes and money as gone.
    void Validate(const std::function<void(bool isValid, const std::optional<std::string>& error)>& callback) const;

    bool ApplyDiff(const Diff& diff) override;
    int ConfirmedRpcId() const override;

    const std::string& UserId() const { return _userId; }
    const ReadOnlyProperty<std::string>& Username() const;

    IUserContext& Context() const { return _context; }
    IUserMoney& Money() const { return _money; }
    IUserBikes& Bikes() const { return _bikes; }
    IUserGarages& Garages() const { return _garages; }
    IUserMissions& Missions() const { return _missions; }
    IUserDailyTasks& DailyTasks() const { return _dailyTasks; }
    IUserStunts& Stunts() const { return _stunts; }
    IUserNitro& Nitro() const { return _nitro; }
    IUserStuntMissions& StuntMissions() const { return _stuntMissions; }
    IUserCollectables& Collectables() const { return _collectables; }
    IUserSpeedChecks& SpeedChecks() const { return _speedChecks; }
    IUserStuntChecks& StuntChecks() const { return _stuntChecks; }
    IUserDistrictGoals& DistrictGoals() const { return _districtGoals; }
    IUserTutorial& Tutorial() const { return _tutorial; }
    IUserSocial& Social() const { return _social; }
    IUserNotifications& Notifications() const { return _notifications; }
    IUserFollowMissions& FollowMissions() const { return _followMissions; }
    IUserVideoAdsController& VideoAdsController() const { return _videoAdsController; }
    IUserCustomization& UserCustomization() const { return _customization; }
    IUserSettings& Settings() const { return _settings; }
    IUserBank& Bank() const { return _bank; }
    IUserEvents& Events() const { return _events; }
    UserMasteryEvent& MasteryEvent() const { return _masteryEvent; }
    UserDeliveryEvent& DeliveryEvent() const { return _deliveryEvent; }
    UserTournamentEvent& TournamentEvent() const { return _tournamentEvent; }
    IUserProfileSettings& ProfileSettings() const { return _profileSettings; }
    IUserJumpChecks& JumpChecks() const { return _jumpChecks; }
    IUserFastTrackMissions& FastTrackMissions() const { return _fastTrackMissions; }
    IUserCampaign& Campaign() const { return _campaign; }
    IUserBikeDeliveryMissions& BikeDeliveryMissions() const { return _bikeDeliveryMissions; }
    const IUserEmoticons& Emoticons() const { return *_emoticons; }

private:
    template <class Part, class... Arguments>
    Part& Add(Arguments&&... arguments);

    std::string _userId;
    UserDiffHandler& _client;
    const Content& _content;
    const IServerTimeSystem& _serverTime;
    bool _isLoaded = false;
    /// In the order in which they load and apply diffs, which is that of the members below.
    std::vector<std::unique_ptr<IUserPart>> _parts;

    IUserContext& _context;
    IUserMoney& _money;
    IUserBikes& _bikes;
    IUserGarages& _garages;
    IUserMissions& _missions;
    IUserDailyTasks& _dailyTasks;
    IUserStunts& _stunts;
    IUserNitro& _nitro;
    IUserStuntMissions& _stuntMissions;
    IUserCollectables& _collectables;
    IUserSpeedChecks& _speedChecks;
    IUserStuntChecks& _stuntChecks;
    IUserDistrictGoals& _districtGoals;
    IUserTutorial& _tutorial;
    IUserSocial& _social;
    IUserNotifications& _notifications;
    IUserFollowMissions& _followMissions;
    IUserVideoAdsController& _videoAdsController;
    IUserCustomization& _customization;
    IUserSettings& _settings;
    IUserBank& _bank;
    IUserEvents& _events;
    UserMasteryEvent& _masteryEvent;
    UserDeliveryEvent& _deliveryEvent;
    UserTournamentEvent& _tournamentEvent;
    IUserProfileSettings& _profileSettings;
    IUserJumpChecks& _jumpChecks;
    IUserFastTrackMissions& _fastTrackMissions;
    IUserCampaign& _campaign;
    IUserBikeDeliveryMissions& _bikeDeliveryMissions;
    std::unique_ptr<IUserEmoticons> _emoticons;
};
}
