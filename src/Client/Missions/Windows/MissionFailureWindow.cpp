#include "Client/Missions/Windows/MissionFailureWindow.h"

namespace Game
{
DESCRIBE_TYPE(MissionFailureWindow, Window, FIELD(_missionTypeText), FIELD(_missionDescriptionText),
              FIELD(_failureReasonText), FIELD(_repeatButton), FIELD(_garageButton), FIELD(_okButton),
              FIELD(_leaveButton), FIELD(_commonState), FIELD(_repeatState), FIELD(_campaignState));

void MissionFailureWindow::Init()
{
    const auto& [mission, reason, isCampaign, reasonValues, canRepeat] = InputParams();
    Localize(_missionTypeText, mission.IsDelivery() ? mission.TitleCode : "quest_startscreen_title");
    Localize(_missionDescriptionText, mission.IsDelivery() ? mission.CargoTypeCode : mission.TitleCode);
    Localize(_failureReasonText, reason, reasonValues);
    RestartEither(isCampaign, _campaignState, canRepeat ? _repeatState : _commonState);

    OnClick(_okButton, [this] { Close(); });
    OnClick(_leaveButton, [this] { Close(); });
    CloseBy(_repeatButton, _onRepeatButtonClicked);
    CloseBy(_garageButton, _onGarageButtonClicked);
}

void MissionFailureWindow::CloseBy(const Ref<Button>& button, ReactiveCommand<>& choice)
{
    OnClick(button, [this, &choice] {
        Close();
        choice.Execute();
    });
}

void MissionFailureWindow::OnCloseButtonClicked()
{
    if (!InputParams().IsCampaign)
        Close();
}
}
