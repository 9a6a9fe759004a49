#pragma once

#include "WebContent/ContentValues.h"
#include "WebContent/SmartTranslation.h"

namespace Game::WebContent
{
struct EventTypes;
struct EventTypesTranslations;
struct SettingsTournamentEvent;
struct TournamentEventRewardValues;

/// One event of the repeating cycle. Of `Race`, `Mastery`, `Delivery` and `Tournament` only that of its kind is an
/// id.
struct EventEntries : ContentRecord
{
    RECORD(EventEntries)
    int32_t Id = 0;
    ContentText EventTypeCode;
    int32_t StartTimeSeconds = 0;     ///< after the cycle's start
    int32_t SecondsToNotifyBoard = 0; ///< before the event's start
    int32_t SecondsToNotifyHUD = 0;   ///< before the event's start
    int32_t MinPlayers = 0;
    bool Enabled = false;
    int32_t Race = 0;
    int32_t Mastery = 0;
    int32_t Delivery = 0;
    bool AllowOtherActivities = false; ///< runs beside the active mission
    ContentText GoalDescriptionPhrase;
    int32_t Tournament = 0;

    const EventTypes* EventType() const;
    const SettingsTournamentEvent* TournamentResolve() const;
};

/// Rules of all timed events.
struct EventSettings : ContentRecord
{
    RECORD(EventSettings)
    int32_t Id = 0;
    int32_t SecondsToRestartCycleFromLastEvent = 0;
    int32_t DelaySecondsToStart = 0; ///< how late a player may still join
};

/// A kind of timed event.
struct EventTypes : ContentRecord
{
    RECORD(EventTypes)
    ContentText Code; ///< "mastery", "delivery", "raceCity", "raceTrack" or "tournament"
    ContentText Preset;
    ContentText TitlePhrase;
    ContentText DescriptiomPhrase;

    SmartTranslation<EventTypesTranslations> TranslationsResolve;
};

struct EventTypesTranslations : ContentRecord
{
    RECORD(EventTypesTranslations)
    int32_t Id = 0;
    ContentText EventTypesCode;
    ContentText LanguagesCode;
    ContentText Title;
    ContentText Description;
};

/// A contest for distance.
struct SettingsTournamentEvent : ContentRecord
{
    RECORD(SettingsTournamentEvent)
    int32_t Id = 0;
    int32_t Duration = 0; ///< seconds
    ContentText RewardMoneyCode;
    ContentText TournamentMechanic; ///< "distanceTime", "distanceSpeed" or "distanceNoCrash"
    int32_t MinSpeed = 0;           ///< km/h below which "distanceSpeed" counts nothing
    int32_t MinScorePermit = 0;     ///< least score that counts

    ChildList<TournamentEventRewardValues> RewardValues;
};

/// What a place in a tournament earns.
struct TournamentEventRewardValues : ContentRecord
{
    RECORD(TournamentEventRewardValues)
    int32_t Id = 0;
    int32_t Place = 0;
    int32_t Reward = 0;
    int32_t SettingsId = 0;
};
}
