/*
 * Ties the calls on time, tutorial, settings, profile, social links and notifications to their
 * parameter records. The social link calls share one record and differ by name alone. `AuthToken`
 * belongs to no call of its own; it travels inside that record as JSON.
 */
#pragma once

// The account: who the player is, has learnt and has chosen.

#include "Engine/Base/Json.h"
#include "Shared/User/Calls/RemoteCall.h"
#include "Shared/User/Sections/Profile.h"

namespace Game
{
struct TutorialProgressRpcParameters
{
    RECORD(TutorialProgressRpcParameters)
    std::string step;
    int progress = 0;
};

struct TutorialSoftCompleteRpcParameters
{
    RECORD(TutorialSoftCompleteRpcParameters)
    std::string step;
};

// The type allows an empty list and repeated keys, so a reader should not count on one pair per
// key.
struct UpdateSettingsRpcParameters
{
    RECORD(UpdateSettingsRpcParameters)
    std::vector<SettingsKeyValuePair> settings;
};

struct ProfileNickChangeRpcParameters
{
    RECORD(ProfileNickChangeRpcParameters)
    std::string nick;
};

struct ProfileGenderChangeRpcParameters
{
    RECORD(ProfileGenderChangeRpcParameters)
    std::string gender;
};

/// The identity proof of a platform's game service.
struct AuthToken
{
    RECORD(AuthToken)
    std::string publicKeyUrl;
    int64_t timestamp = 0;
    std::string signature;
    std::string salt;
    std::string playerID;
    std::string bundleID;
};

// A reader must look at the kind of `authToken` before using it, since a text and an `AuthToken`
// object need different handling.
struct SocialLinkParameters
{
    RECORD(SocialLinkParameters)
    std::string authCode;
    /// The network's token as a text, or an `AuthToken`.
    Engine::Json authToken;
    bool silently = false;
};

struct UpdateNotificationsRpcParameters
{
    RECORD(UpdateNotificationsRpcParameters)
    bool isAllowed = false;
    // Entries are a list of differences, not a full map, so a name that is missing here says
    // nothing about its allowance.
    std::vector<AllowanceDiff> allowanceMap;
    int from = 0;
    int to = 0;
};

namespace Calls
{
inline constexpr RemoteCall<EmptyRpcParameters> GetTime{"get_time"};
inline constexpr RemoteCall<TutorialProgressRpcParameters> TutorialProgress{"tutorial_progress"};
inline constexpr RemoteCall<TutorialSoftCompleteRpcParameters> TutorialComplete{"tutorial_complete"};
inline constexpr RemoteCall<UpdateSettingsRpcParameters> SettingsUpdate{"settings_update"};
inline constexpr RemoteCall<ProfileNickChangeRpcParameters> NickChange{"nick_change"};
inline constexpr RemoteCall<ProfileGenderChangeRpcParameters> GenderChange{"gender_change"};
// Camel case is part of the name sent; changing it on one side alone breaks the match.
inline constexpr RemoteCall<SocialLinkParameters> CreateSocialLink{"createSocialLink"};
inline constexpr RemoteCall<SocialLinkParameters> RemoveSocialLink{"removeSocialLink"};
inline constexpr RemoteCall<SocialLinkParameters> RebindSocialLink{"rebindSocialLink"};
inline constexpr RemoteCall<SocialLinkParameters> RestoreSocialLink{"restoreSocialLink"};
inline constexpr RemoteCall<UpdateNotificationsRpcParameters> UpdateBatch{"updateBatch"};
}
}
