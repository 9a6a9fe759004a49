/*
 * Shows a timed event as a mark with an icon and, on the big map, a caption of name, state and
 * countdown. Init sets up the icon on every kind of map but goes on to the caption's texts only
 * where there is one. Each change of the event's state then rebuilds the status text and the
 * timer. Both live in `_state`, which is cleared first so that nothing of the former state goes
 * on. The free functions hold the rules for wording, time and place.
 */
#include "Client/UI/Map/MapEventPointMark.h"

#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Shared/Events/EventModel.h"
#include "WebContent/Records/EventRecords.h"

namespace Game
{
DESCRIBE_TYPE(MapEventPointMark, Component, FIELD(_icon), FIELD(_caption), FIELD(_eventNameText),
              FIELD(_eventStatusText), FIELD(_eventStatusTimer), FIELD(_inactiveTween), FIELD(_normalTween));

std::string_view StatusLocalizationKey(const EventModel& event)
{
    switch (event.State().Value())
    {
    case EventStates::Announced: return "events_status_future";
    case EventStates::Pending: return "events_status_preparation";
    case EventStates::Started: return "events_status_active";
    default: return "";
    }
}

double CountdownOf(const EventModel& event)
{
    // An announced event's own time ends at its notice, and would then jump up again.
    if (event.State().Value() == EventStates::Announced)
        return static_cast<double>(event.StartUtcTime() - event.ServerUtcTimeNow());
    return event.TimeLeft();
}

bool HasPlace(const EventModel& event)
{
    return !(event.Position() == EventModel::NoPosition);
}

void MapEventPointMark::Init()
{
    MapMarkBase::Init();
    FollowActiveMission(_inactiveTween, _normalTween);
    VisibleCounterLabel(false);
    const EventModel& event = *InputParams().Event;
    IconBinding::Show(*_icon, std::string(event.EventType().Preset)).AddTo(Disposables());

    const bool hasCaption = Surface().Type == MapType::BigMap;
    _caption->SetActive(hasCaption);
    // Elsewhere no text, state or timer is subscribed to at all, so `_state` stays empty.
    if (!hasCaption)
        return;
    TextLabelExtensions::Localize(_eventNameText, ClientDependenciesAsset::Instance().Content,
                                  event.EventType().TitlePhrase)
        .AddTo(Disposables());
    event.State().Subscribe([this] { ShowState(); }).AddTo(Disposables());
    AtDispose([this] { _state.Clear(); });
}

void MapEventPointMark::ShowState()
{
    // The timer's function holds a shared pointer of its own, so the event lives at least as long
    // as the function that reads it.
    const std::shared_ptr<const EventModel> event = InputParams().Event;
    _state.Clear();
    TextLabelExtensions::Localize(_eventStatusText, ClientDependenciesAsset::Instance().Content,
                                  StatusLocalizationKey(*event))
        .AddTo(_state);
    _eventStatusTimer->Init({[event] { return CountdownOf(*event); }}).AddTo(_state);
}

Engine::Rect MapEventPointMark::CaptionArea() const
{
    return UiRect::Of(*_caption).WorldRect();
}

Vector3 MapEventPointMark::Position() const
{
    // Without an event the mark stands at the world's origin and its code is empty.
    return Activity() ? Activity()->Position() : Vector3::Zero;
}

std::string MapEventPointMark::Code() const
{
    return Activity() ? Activity()->ID() : std::string();
}

const IMapActivity* MapEventPointMark::Activity() const
{
    return InputParams().Event.get();
}
}
