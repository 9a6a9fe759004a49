/*
 * Holds settings as plain structs: links and skill and currency codes, limits for nicknames and
 * chat, local notifications, rewarded adverts and the tutorial. The fields of each struct are
 * listed again by a DESCRIBE in the .cpp, so the two must change together. Currencies are kept as
 * codes; UiSettings turns two of them into Money pointers on request. Numbers start at zero and
 * flags at false until they are filled.
 */
#pragma once

#include "WebContent/ContentValues.h"

namespace Game::WebContent
{
// Only pointers to it are used here, so this declaration is enough and the header need not include
// its definition.
struct Money;

struct GameSettings : ContentRecord
{
    RECORD(GameSettings)
    int32_t Id = 0;
    ContentText PrivacyPolicyURL;
    ContentText TermsOfServiceURL;
    ContentText UrlIOS;
    ContentText UrlAndroid;
    int32_t MaxLeanForDistance = 0;
};

/// The three currencies that the interface knows by role.
struct UiSettings : ContentRecord
{
    RECORD(UiSettings)
    int32_t Id = 0;
    ContentText BikeWeightSkillCode;
    ContentText BikeAccelerationSkillCode;
    ContentText BikeBrakingSkillCode;
    ContentText BikeManeuverabilitySkillCode;
    ContentText BikeLoadCapacitySkillCode;
    ContentText BikeMaxSpeedSkillCode;
    ContentText SoftMoneyCode;
    ContentText HardMoneyCode;
    ContentText LikeMoneyCode;

    // Points to a record that belongs to the Money table, so the caller must not delete it.
    const Money* SoftMoney() const;
    const Money* LikeMoney() const;
};

/// Rules of nicknames.
struct ProfileSettings : ContentRecord
{
    RECORD(ProfileSettings)
    int32_t Id = 0;
    int32_t NickModificationCooldownSec = 0;
    // Both length limits start at 0, so a limit of 0 cannot be told from one that was never
    // filled.
    int32_t NickMinimalLength = 0;
    int32_t NickMaximalLength = 0;
    ContentText NickDefaultValue;
    Milliseconds NickModificationTimeoutMs;
};

/// Rules of the room chat.
struct ChatSettings : ContentRecord
{
    // A value inside ChatSettings and not a record of a table: it has no ContentRecord base, but
    // still needs its own RECORD and DESCRIBE.
    struct CensuredWordsStruct
    {
        RECORD(CensuredWordsStruct)
        ContentText Word;
    };

    RECORD(ChatSettings)
    int32_t Id = 0;
    int32_t MaxConnectedPlayerStrokeVisible = 0;
    float ConnectedPlayerMessageVisibilityDuration = 0; ///< seconds
    int32_t StoredMessagesLimit = 0;
    int32_t MessageLenghtLimit = 0;
    ContentList<CensuredWordsStruct> CensuredWords; ///< masked in any letter case
};

/// A group of reminders.
struct NotificationCategories : ContentRecord
{
    RECORD(NotificationCategories)
    ContentText Code;
    ContentText Title;
    ContentText TitlePhrase;
};

/// A local notification.
struct Notifications : ContentRecord
{
    RECORD(Notifications)
    int32_t Id = 0;
    ContentText TechTitle;
    ContentText DisplayTitle;
    ContentText DisplayDescription;
    ContentText GameTitle;
    bool Hidden = false; ///< neither scheduled nor listed
    ContentText Category;
    ContentText TechType; ///< "24_HOUR", "72_HOUR", "168_HOUR", "DAILY_PUSH" or "1_MINUTE"
    ContentText DisplayIcon;
    ContentText DisplayTitlePhrase;
    ContentText DisplayDescriptionPhrase;
    ContentText GameTitlePhrase;
};

/// Rules of rewarded adverts.
struct VideoAdSettings : ContentRecord
{
    RECORD(VideoAdSettings)
    int32_t Id = 0;
    int32_t AvailabilityCooldownSec = 0;
    int32_t SoftCurrencyRewardDailyLimit = 0;
    float RewardMultiplier = 0; ///< on a mission's reward
    ContentText PlatformKey;
    int32_t StyleCurrencyRewardDailyLimit = 0;
    ContentText RewardVideoIdentifier;
    bool IsDebugEnabled = false;
    int32_t ValidationCooldownSec = 0;
    ContentText RewardVideoIdentifierIOS;

    ContentText PlatformSpecificRewardVideoIdentifier() const { return RewardVideoIdentifier; }
};

struct TutorialSettings : ContentRecord
{
    RECORD(TutorialSettings)
    ContentText Code;
};

// The three step records share no base beyond ContentRecord, so a field that all of them need must
// be added to each struct and to each DESCRIBE.
struct TutorialStepOne : ContentRecord
{
    RECORD(TutorialStepOne)
    int32_t Id = 0;
    ContentText CargoType;
    int32_t RewardAmount = 0;
};

struct TutorialStepTwo : ContentRecord
{
    RECORD(TutorialStepTwo)
    int32_t Id = 0;
    int32_t Timer = 0;
    ContentText CargoType;
    int32_t RewardAmount = 0;
    int32_t BonusRewardAmount = 0;
    ContentText GarageCode;
};

struct TutorialStepThree : ContentRecord
{
    RECORD(TutorialStepThree)
    int32_t Id = 0;
    int32_t Timer = 0;
    int32_t RewardAmount = 0;
    ContentText MissionTargetCode;
};

/// The records that the tutorial leads to.
struct NewTutorialSettings : ContentRecord
{
    RECORD(NewTutorialSettings)
    int32_t Id = 0;
    // An amount alone: no currency code is stored beside it or beside TutorialUpgradeReward, so
    // the currency has to come from elsewhere.
    int32_t TutorialDeliveryReward = 0;
    ContentText TutorialStuntCheckCode;
    ContentText TutorialSpeedCheckCode;
    int32_t TutorialUpgradeReward = 0;
    ContentText TutorialBikeSlotCode;
    ContentText TutorialBikeDeliveryCode;
    ContentText TutorialUpgradeStepCode;
};
}
