/*
 * Turns a bike's entry into a speed attempt and, if it is fast enough, into a reward claim. Init
 * and each update for this code go through Refresh, which sets the required speed, the sign and
 * whether the gate stands. Pass handles one attempt: it answers a slow one with a message, claims
 * a fast one, and reports it once the record shows the speed.
 */
#include "Client/Stunts/Checks/SpeedCheck.h"

#include "Analytics/IAnalytics.h"
#include "Client/Bank/RewardClaim.h"
#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Stunts/Checks/RewardSign.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Engine/Base/Format.h"
#include "MetaNetwork/KeptCalls.h"
#include "Shared/User/Calls/Stunts.h"
#include "Shared/User/Parts/UserSpeedChecks.h"
#include "Shared/User/Settle.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(SpeedCheck, Component, FIELD(_code), FIELD(_detector), FIELD(_sign), FIELD(_bestSpeedText));

namespace
{
std::string GetSpeedMessage(int speed)
{
    return Format("{0}<size=55%>{1}</size>", speed,
                  LocalizationSystem::LocalizationHelper()->ShortKilometersPerHourLocalized());
}
}

void SpeedCheck::Init()
{
    _sign->Init(InputParams().Camera).AddTo(Disposables());
    Client().User->SpeedChecks().UpdateMissionCode().When(_code).Subscribe([this] { Refresh(); }).AddTo(Disposables());
    Refresh();
    _detector->OnBikeEnter()
        .Filter([this] { return InputParams().LocalPlayer->CheckIsReady(); })
        .Subscribe([this](Ref<PlayerBike> bike) {
            // The speed is read at the moment of entry, and the attempt is bound to the gate's own
            // lifetime.
            Pass(bike->Physics().RoundedSpeedKilometersPerHour()).AddTo(Disposables());
        })
        .AddTo(Disposables());
    AtDispose([this] { SetActive(false); });
}

void SpeedCheck::SetActive(bool isActive)
{
    GetSceneObject().SetActive(isActive);
    _active.SetValue(isActive);
}

void SpeedCheck::Refresh()
{
    const UserSpeedChecks& checks = Client().User->SpeedChecks();
    const auto record = checks.GetSpeedCheck(_code);
    _bestSpeedText->SetText(std::to_string(checks.GetSpeedCheckRequiredSpeed(_code)));
    _sign->Show(checks.GetSpeedCheckReward(_code));
    // No record counts as not completed, so an untried gate stands.
    SetActive(!record || !record->IsCompleted().Value());
}

Task<> SpeedCheck::Pass(int speed)
{
    UserSpeedChecks& checks = Client().User->SpeedChecks();
    if (!checks.CanTakeSpeedCheck(_code, speed))
    {
        // Asks for one more than the required speed: with 80 required the message says 81, while
        // the gate's own text says 80.
        GetNotificationWindow()->RecordNotSetNotifier(GetSpeedMessage(checks.GetSpeedCheckRequiredSpeed(_code) + 1));
        co_return;
    }

    // Read before the claim, which may move the progress on.
    const Take take{_code, checks.GetCurrentProgress(_code)};
    const auto call = [this, &checks, speed] {
        // Sent along with the attempt, so it does not depend on the claim's success.
        Client().Analytics->SendSpeedCheck(_code, speed);
        return checks.TakeSpeedCheck(_code, speed, {"speed_check", _code});
    };
    const auto celebrate = [speed] { GetNotificationWindow()->RecordSetNotifier(GetSpeedMessage(speed)); };
    const RpcCall claim =
        RewardClaim::Make(KeptCalls::ThingOf(Calls::SpeedCheckTake, {_code}), call, celebrate, Disposables());
    const RpcResult result = co_await claim;
    if (!result.Succeeded())
        co_return;
    // The record may follow the answer.
    const auto isRecorded = [&checks, code = _code, speed] {
        const auto record = checks.GetSpeedCheck(code);
        // At least, not equal: a faster pass may have been recorded by then.
        return record && record->Speed().Value() >= speed;
    };
    const Task<bool> settled = Settle(*Client().UserDiffHandler, claim, isRecorded);
    // A record that does not settle leaves the event unsent, even though the claim succeeded.
    if (co_await settled)
        _onTakeSpeedCheck.Execute(take);
}
}
