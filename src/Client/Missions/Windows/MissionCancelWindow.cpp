/*
 * Asks whether to give up a mission and keeps the answer in a flag.
 */
#include "Client/Missions/Windows/MissionCancelWindow.h"

namespace Game
{
DESCRIBE_TYPE(MissionCancelWindow, Window, FIELD(_confirmButton), FIELD(_cancelButton), FIELD(_questionText));

void MissionCancelWindow::Init()
{
    AnalyticsWindow::Init();
    _isConfirmed = false;
    InputParams().Mission.ShowIn(*_questionText).AddTo(Disposables());

    OnClick(_confirmButton, [this] {
        // Set before Close, so that it already holds when the closing is observed.
        _isConfirmed = true;
        Close();
    });
    OnClick(_cancelButton, [this] { Close(); });
}
}
