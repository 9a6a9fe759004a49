#include "Shared/Events/EventKind.h"

#include "WebContent/Content.h"

namespace Game
{
namespace
{
std::optional<EventTerms> TournamentTerms(const Content& content, const WebContent::EventEntries& row)
{
    if (const auto* settings = content.SettingsTournamentEvent.Find(row.Tournament))
        return EventTerms{settings->Duration, settings->Duration, settings->MinScorePermit};
    return std::nullopt;
}

std::optional<EventTerms> MasteryTerms(const Content& content, const WebContent::EventEntries& row)
{
    if (const auto* settings = content.SettingsMasteryEvent.Find(row.Mastery))
        return EventTerms{settings->Duration, settings->Duration, settings->MinScorePermit};
    return std::nullopt;
}

std::optional<EventTerms> DeliveryTerms(const Content& content, const WebContent::EventEntries& row)
{
    if (const auto* settings = content.SettingsDeliveryEvent.Find(row.Delivery))
        return EventTerms{settings->Duration, settings->Duration};
    return std::nullopt;
}

std::optional<EventTerms> RaceTerms(const Content& content, const WebContent::EventEntries& row)
{
    if (const auto* race = content.Races.Find(row.Race))
        return EventTerms{race->DurationTime, race->PreparingTime + race->DurationTime};
    return std::nullopt;
}
}

constinit const EventKind EventKind::Tournament{.Code = "tournament",
                                                .CallPrefix = "tournament",
                                                .TermsOf = TournamentTerms,
                                                .RewardEvent = "event_reward",
                                                .RewardItem = "tournament_reward"};

constinit const EventKind EventKind::Mastery{.Code = "mastery",
                                             .CallPrefix = "mastery",
                                             .TermsOf = MasteryTerms,
                                             .RewardEvent = "event_reward",
                                             .RewardItem = "mastery_reward",
                                             .IsCanceledByRefresh = true};

constinit const EventKind EventKind::MassDelivery{.Code = "delivery",
                                                  .CallPrefix = "delivery",
                                                  .TermsOf = DeliveryTerms,
                                                  .RewardEvent = "event_reward",
                                                  .RewardItem = "delivery_reward",
                                                  .IsCanceledByRefresh = true,
                                                  .ReportsMissingRun = true};

constinit const EventKind EventKind::RaceCity{.Code = "raceCity",
                                              .CallPrefix = "race_city",
                                              .TermsOf = RaceTerms,
                                              .RewardEvent = "race_reward",
                                              .RewardItem = "city_reward",
                                              .IsRace = true,
                                              .ReportsMissingRun = true};

constinit const EventKind EventKind::RaceTrack{.Code = "raceTrack",
                                               .CallPrefix = "race_track",
                                               .TermsOf = RaceTerms,
                                               .RewardEvent = "race_reward",
                                               .RewardItem = "track_reward",
                                               .IsRace = true,
                                               .ReportsMissingRun = true};

std::span<const EventKind* const> EventKind::All()
{
    static constexpr const EventKind* Kinds[] = {&Tournament, &Mastery, &MassDelivery, &RaceCity, &RaceTrack};
    return Kinds;
}

const EventKind* EventKind::Of(const WebContent::EventEntries& row)
{
    const auto found = std::ranges::find(All(), std::string_view(row.EventTypeCode), &EventKind::Code);
    return found == All().end() ? nullptr : *found;
}

std::string EventKind::CallName(std::string_view operation) const
{
    return std::string(CallPrefix) + "_event_" + std::string(operation);
}
}
