#pragma once

#include "Client/Missions/Windows/MissionName.h"
#include "Client/UI/Windows/AnalyticsWindow.h"

namespace Game
{
struct MissionCancelWindowParams
{
    MissionName Mission;
    /// Its name in analytics, such as "quest_delivery_cancel".
    std::string PopupId;
    std::string Reason = "stage";
};

/// Asks whether the running mission is to be given up. Who opened it reads `IsConfirmed` when it has closed.
class MissionCancelWindow final : public AnalyticsWindow<MissionCancelWindow, MissionCancelWindowParams>
{
    OBJECT_TYPE(MissionCancelWindow)

    bool IsConfirmed() const { return _isConfirmed; }

private:
    void Init() override;
    std::string AnalyticsParameterPopUpID() const override { return InputParams().PopupId; }
    std::string AnalyticsParameterShowReason() const override { return InputParams().Reason; }
    Observable<> Accepted() const override { return _confirmButton->Clicked(); }
    Observable<> Rejected() const override { return _cancelButton->Clicked(); }

    Ref<Button> _confirmButton;
    Ref<Button> _cancelButton;
    Ref<Label> _questionText;

    bool _isConfirmed = false;
};
}
