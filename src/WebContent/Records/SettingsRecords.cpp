/*
 * Describes the settings records field by field and resolves two of the currency codes in
 * UiSettings to Money records. The lists are written by hand, so a field added in the header needs
 * an entry here too. Both look-ups hand Follow a pointer to the Money table of Content, which
 * takes the full class from Content.h, while the header gets by with a forward declaration.
 */
#include "WebContent/Records/SettingsRecords.h"

#include "WebContent/Content.h"

namespace Game::WebContent
{
DESCRIBE(GameSettings, FIELD(Id), FIELD(PrivacyPolicyURL), FIELD(TermsOfServiceURL), FIELD(UrlIOS), FIELD(UrlAndroid),
         FIELD(MaxLeanForDistance));
DESCRIBE(UiSettings, FIELD(Id), FIELD(BikeWeightSkillCode), FIELD(BikeAccelerationSkillCode),
         FIELD(BikeBrakingSkillCode), FIELD(BikeManeuverabilitySkillCode), FIELD(BikeLoadCapacitySkillCode),
         FIELD(BikeMaxSpeedSkillCode), FIELD(SoftMoneyCode), FIELD(HardMoneyCode), FIELD(LikeMoneyCode));
DESCRIBE(ProfileSettings, FIELD(Id), FIELD(NickModificationCooldownSec), FIELD(NickMinimalLength),
         FIELD(NickMaximalLength), FIELD(NickDefaultValue), FIELD(NickModificationTimeoutMs));
// The element type of CensuredWords has a description of its own; ChatSettings below lists only
// the field that holds the elements.
DESCRIBE(ChatSettings::CensuredWordsStruct, FIELD(Word));
DESCRIBE(ChatSettings, FIELD(Id), FIELD(MaxConnectedPlayerStrokeVisible),
         FIELD(ConnectedPlayerMessageVisibilityDuration), FIELD(StoredMessagesLimit), FIELD(MessageLenghtLimit),
         FIELD(CensuredWords));
DESCRIBE(NotificationCategories, FIELD(Code), FIELD(Title), FIELD(TitlePhrase));
DESCRIBE(Notifications, FIELD(Id), FIELD(TechTitle), FIELD(DisplayTitle), FIELD(DisplayDescription), FIELD(GameTitle),
         FIELD(Hidden), FIELD(Category), FIELD(TechType), FIELD(DisplayIcon), FIELD(DisplayTitlePhrase),
         FIELD(DisplayDescriptionPhrase), FIELD(GameTitlePhrase));
DESCRIBE(VideoAdSettings, FIELD(Id), FIELD(AvailabilityCooldownSec), FIELD(SoftCurrencyRewardDailyLimit),
         FIELD(RewardMultiplier), FIELD(PlatformKey), FIELD(StyleCurrencyRewardDailyLimit),
         FIELD(RewardVideoIdentifier), FIELD(IsDebugEnabled), FIELD(ValidationCooldownSec),
         FIELD(RewardVideoIdentifierIOS));
DESCRIBE(TutorialSettings, FIELD(Code));
DESCRIBE(TutorialStepOne, FIELD(Id), FIELD(CargoType), FIELD(RewardAmount));
DESCRIBE(TutorialStepTwo, FIELD(Id), FIELD(Timer), FIELD(CargoType), FIELD(RewardAmount), FIELD(BonusRewardAmount),
         FIELD(GarageCode));
DESCRIBE(TutorialStepThree, FIELD(Id), FIELD(Timer), FIELD(RewardAmount), FIELD(MissionTargetCode));
DESCRIBE(NewTutorialSettings, FIELD(Id), FIELD(TutorialDeliveryReward), FIELD(TutorialStuntCheckCode),
         FIELD(TutorialSpeedCheckCode), FIELD(TutorialUpgradeReward), FIELD(TutorialBikeSlotCode),
         FIELD(TutorialBikeDeliveryCode), FIELD(TutorialUpgradeStepCode));

// The code is followed at each call and nothing is kept in the record, so the answer matches the
// code that the record holds now.
const Money* UiSettings::SoftMoney() const
{
    return Follow(&Content::Money, SoftMoneyCode);
}

// Differs from SoftMoney only in the code that it follows.
const Money* UiSettings::LikeMoney() const
{
    return Follow(&Content::Money, LikeMoneyCode);
}
}
