#include "Client/Events/Board/EventBoardWindow.h"

#include "Client/Events/Board/EventInfoView.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Map/MapEventPointMark.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(EventBoardView, ListCell, FIELD(_info), FIELD(_detailsButton), FIELD(_trackButton), FIELD(_trackedTween),
              FIELD(_notTrackedTween));
DESCRIBE_TYPE(EventBoardScroller, GenericScrollerBase);
DESCRIBE_TYPE(EventBoardWindow, Window, FIELD(_scroller), FIELD(_moneyViews), FIELD(_openSettingsButton),
              FIELD(_eventsAvailableTween), FIELD(_eventsUnavailableTween));

float EventBoardScroller::GetCellViewSize(int dataIndex)
{
    /// That of the list.
    constexpr float Spacing = 24;
    constexpr float WidestStretch = 1.4f;
    const float usual = GenericScrollerBase::GetCellViewSize(dataIndex);
    const auto count = static_cast<float>(InputParams().Models->size());
    const float share = (UiRect::Of(*_scroller).Width() + Spacing) / count - Spacing;
    return Math::Clamp(share, usual, usual * WidestStretch);
}

void EventBoardView::Init()
{
    const std::shared_ptr<EventModel> event = InputParams().Event;
    const Ref<MarkerPointTracker> tracker = InputParams().Tracker;
    _info->Init({event}).AddTo(Disposables());
    _trackButton->GetSceneObject().SetActive(HasPlace(*event));
    _trackButton->Clicked().Subscribe([event, tracker] { tracker->TryTrackActivity(*event); }).AddTo(Disposables());
    tracker->TrackedPointCode()
        .Subscribe([this, event](const MarkerPointTracker::Code& code) {
            // One that is only announced has nothing to lead to yet.
            const bool isOpen = event->State().Value() != EventStates::Announced;
            RestartEither(code == event->ID() && isOpen, _trackedTween, _notTrackedTween);
        })
        .AddTo(Disposables());
}

Observable<std::shared_ptr<EventModel>> EventBoardView::OnClicked()
{
    return _detailsButton->Clicked().Map([event = InputParams().Event] { return event; });
}

void EventBoardWindow::Init()
{
    _moneyViews->Init({{std::string(Client().Content->UiSettings->SoftMoneyCode)}}).AddTo(Disposables());
    OnClick(_openSettingsButton, InputParams().OpenSettings);
    const Observable<> changed = Client().User->Events().Updated().AsUnit().SampleAtEndOfFrame();
    changed.StartWith().Subscribe([this] { BuildList(); }).AddTo(Disposables());
    AtDispose([this] { _list.Clear(); });
    _scroller->Clicked()
        .Subscribe([this](const std::shared_ptr<EventModel>& event) {
            Client().WindowManager->Show<GatheringPlaceWindow>({event, InputParams()}).AddTo(Disposables());
        })
        .AddTo(Disposables());
}

void EventBoardWindow::BuildList()
{
    const auto cards = std::make_shared<std::vector<EventBoardCard>>();
    for (const std::shared_ptr<EventModel>& event : Client().User->Events().GetAvailableEvents())
        cards->push_back({event, InputParams().Surface.Tracker});
    _list.Clear();
    _scroller->Init({cards}).AddTo(_list);
    RestartEither(!cards->empty(), _eventsAvailableTween, _eventsUnavailableTween);
}
}
