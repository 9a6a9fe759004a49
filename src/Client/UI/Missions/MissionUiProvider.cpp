/*
 * Shows and hides the delivery display as the current run changes. Each run goes to Show, which
 * ends the views of the previous one and initialises the monitor, the timer and, where there is a
 * side task, its bar, all held by _shownRun.
 */
#include "Client/UI/Missions/MissionUiProvider.h"

#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Missions/CurrentMissionMonitor.h"
#include "Client/UI/Missions/CurrentMissionTimer.h"
#include "Client/UI/Missions/MechanismView.h"

namespace Game
{
DESCRIBE_TYPE(MissionUiProvider, Component, FIELD(_card), FIELD(_currentMissionMonitor), FIELD(_currentMissionTimer),
              FIELD(_mechanismView));

void MissionUiProvider::Init()
{
    InputParams()
        .CurrentRun.Subscribe([this](const std::shared_ptr<DeliveryRun>& run) { Show(run); })
        .AddTo(Disposables());
    // Passing null empties _shownRun and hides the card, just as the end of a delivery does.
    AtDispose([this] { Show(nullptr); });
}

void MissionUiProvider::Show(const std::shared_ptr<DeliveryRun>& run)
{
    // Has to come first, since the same view objects are initialised again for the next run.
    _shownRun.Clear();
    _card->SetActive(run != nullptr);
    if (!run)
        return;

    _currentMissionMonitor->Init(run).AddTo(_shownRun);
    _currentMissionTimer->Init(run->Mission()).AddTo(_shownRun);
    // The wait for the tutorial belongs to the run too, so a step reached after the delivery has
    // ended does not open its bar.
    if (const auto& sideTask = run->MechanismModel())
        Client()
            .Tutorial->UnblockOnStep(TutorialIndex::Nitro)
            .Subscribe(
                [this, sideTask] { _mechanismView->Init({sideTask, InputParams().FillHintWithData}).AddTo(_shownRun); })
            .AddTo(_shownRun);
}
}
