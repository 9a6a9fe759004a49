/*
 * Declares the parts without defining them, so that headers can name them in references and
 * pointers and need not include one another. Code that calls a member, or needs a part's size or
 * base class, must include that part's own header. The aliases add no types: `IUserX` and `UserX`
 * are interchangeable, and a forward declaration of `IUserX` as a class would clash with its
 * alias.
 */
#pragma once

// The names of the parts, each defined in the header of that name under Parts/. A part's public operations are its
// interface: all that changes it is private, so `IUserX` is the class itself.

namespace Game
{
class UserBank;
class UserBikeDeliveryMissions;
class UserBikes;
class UserCampaign;
class UserCollectables;
class UserContext;
class UserCustomization;
class UserDailyTasks;
class UserDistrictGoals;
class UserEmoticons;
class UserEvents;
class UserFastTrackMissions;
// Has no alias with an `I`, but three others at the end. Mastery, delivery and tournament events
// are thus one type to the compiler: functions cannot be overloaded on them, and a lookup by type
// cannot tell them apart.
class UserFinishedEvents;
class UserFollowMissions;
class UserGarages;
class UserJumpChecks;
class UserMissions;
class UserMoney;
class UserNitro;
class UserNotifications;
class UserProfileSettings;
class UserSettings;
class UserSocial;
class UserSpeedChecks;
class UserStuntChecks;
class UserStuntMissions;
class UserStunts;
class UserTutorial;
class UserVideoAdsController;

using IUserBank = UserBank;
using IUserBikeDeliveryMissions = UserBikeDeliveryMissions;
using IUserBikes = UserBikes;
using IUserCampaign = UserCampaign;
using IUserCollectables = UserCollectables;
using IUserContext = UserContext;
using IUserCustomization = UserCustomization;
using IUserDailyTasks = UserDailyTasks;
using IUserDistrictGoals = UserDistrictGoals;
using IUserEmoticons = UserEmoticons;
using IUserEvents = UserEvents;
using IUserFastTrackMissions = UserFastTrackMissions;
using IUserFollowMissions = UserFollowMissions;
using IUserGarages = UserGarages;
using IUserJumpChecks = UserJumpChecks;
using IUserMissions = UserMissions;
using IUserMoney = UserMoney;
using IUserNitro = UserNitro;
using IUserNotifications = UserNotifications;
using IUserProfileSettings = UserProfileSettings;
using IUserSettings = UserSettings;
using IUserSocial = UserSocial;
using IUserSpeedChecks = UserSpeedChecks;
using IUserStuntChecks = UserStuntChecks;
using IUserStuntMissions = UserStuntMissions;
using IUserStunts = UserStunts;
using IUserTutorial = UserTutorial;
using IUserVideoAdsController = UserVideoAdsController;

using UserMasteryEvent = UserFinishedEvents;
using UserDeliveryEvent = UserFinishedEvents;
using UserTournamentEvent = UserFinishedEvents;
}
