/*
 * Lists the data fields of the timed event cycle, its event types and the tournament rules, and
 * resolves two keys of an entry. An entry leads to its type by text code and to its tournament
 * rules by integer id.
 */
#include "WebContent/Records/EventRecords.h"

#include "WebContent/Content.h"

namespace Game::WebContent
{
DESCRIBE(EventEntries, FIELD(Id), FIELD(EventTypeCode), FIELD(StartTimeSeconds), FIELD(SecondsToNotifyBoard),
         FIELD(SecondsToNotifyHUD), FIELD(MinPlayers), FIELD(Enabled), FIELD(Race), FIELD(Mastery), FIELD(Delivery),
         FIELD(AllowOtherActivities), FIELD(GoalDescriptionPhrase), FIELD(Tournament));
DESCRIBE(EventSettings, FIELD(Id), FIELD(SecondsToRestartCycleFromLastEvent), FIELD(DelaySecondsToStart));
DESCRIBE(EventTypes, FIELD(Code), FIELD(Preset), FIELD(TitlePhrase), FIELD(DescriptiomPhrase));
DESCRIBE(EventTypesTranslations, FIELD(Id), FIELD(EventTypesCode), FIELD(LanguagesCode), FIELD(Title),
         FIELD(Description));
DESCRIBE(SettingsTournamentEvent, FIELD(Id), FIELD(Duration), FIELD(RewardMoneyCode), FIELD(TournamentMechanic),
         FIELD(MinSpeed), FIELD(MinScorePermit));
DESCRIBE(TournamentEventRewardValues, FIELD(Id), FIELD(Place), FIELD(Reward), FIELD(SettingsId));

const EventTypes* EventEntries::EventType() const
{
    return Follow(&Content::EventTypes, EventTypeCode);
}

// `Tournament` is an id only in entries of the tournament kind, and this is not checked here, so
// look at `EventTypeCode` first.
const SettingsTournamentEvent* EventEntries::TournamentResolve() const
{
    return Follow(&Content::SettingsTournamentEvent, Tournament);
}
}
