/*
 * Connects the on-screen stunt and nitro buttons with the systems that act on them. A press on a
 * stunt button passes its index to the stunts system as the wanted stunt, and a release withdraws
 * it. The same system's jump flag shows or hides the stunt controls and locks the pedals. The
 * nitro button only displays fuel and state; the control view listens to its presses and starts or
 * stops the nitro. All subscriptions are made in the `Init` methods and end with the view.
 */
#include "Client/Stunts/Views/StuntControlView.h"

#include "Client/Nitro/NitroRuntimeModel.h"
#include "Client/Nitro/NitroSystem.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Stunts/Checks/StuntCheckModel.h"
#include "Client/Stunts/StuntsSystem.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/Buttons/PressableButton.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/User/Parts/NitroModel.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserStunts.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(StuntButtonView, Component, FIELD(_button), FIELD(_icon), FIELD(_audioOnClickTween), FIELD(_activeState),
              FIELD(_emptyState), FIELD(_stuntHintOn), FIELD(_stuntHintOff));
DESCRIBE_TYPE(NitroButtonView, Component, FIELD(_button), FIELD(_maxFuelBar), FIELD(_currentFuelBar), FIELD(_canStart),
              FIELD(_cantStart), FIELD(_activeNitro), FIELD(_deactiveNitro));
DESCRIBE_TYPE(StuntControlView, Component, FIELD(_stuntButtons), FIELD(_nitroButton), FIELD(_visibleState),
              FIELD(_invisibleState), FIELD(_pressNitroButtonAudio));

namespace
{
// The position in this array is the button's code. A code above 2 makes `at` throw, so there is
// room for three stunt buttons.
constexpr std::array StuntControls{BikeControlsTypes::StuntOne, BikeControlsTypes::StuntTwo,
                                   BikeControlsTypes::StuntThree};
}

bool HasEquippedBikeNitro(const ClientServices& client)
{
    // An equipped bike without a record counts as having no nitro.
    const WebContent::Bikes* bike = client.Content->Bikes.Find(client.User->Bikes().EquippedBikeId().Value());
    return bike && bike->IsNitroActive;
}

void StuntButtonView::Init()
{
    _control.Make(StuntControls.at(InputParams().ButtonCode), _button);
    AtDispose([this] {
        _control.Clear();
        _iconLoad.Clear();
    });
    Up().Subscribe([this] { RestartSafe(_audioOnClickTween); }).AddTo(Disposables());
    // `StartWith` makes the first refresh run at once instead of at the next change of stunts. It
    // also sets the code that the hint below is compared with.
    Client().User->Stunts().Updated().StartWith().Subscribe([this] { Refresh(); }).AddTo(Disposables());

    const StuntCheckModel& check = *InputParams().StuntCheckModel;
    Streams::Merge(check.AirPanelState(), check.CompletedIndex())
        .Subscribe([this] { RefreshHint(); })
        .AddTo(Disposables());
}

Observable<int> StuntButtonView::Down() const
{
    // The test runs at each press, so a button without a stunt stays silent and begins to report
    // once one is equipped.
    return _control->Clicked().Filter([this] { return !_stuntCode.empty(); }).Map([this] {
        return InputParams().ButtonCode;
    });
}

void StuntButtonView::Refresh()
{
    const auto& equipped = Client().User->Stunts().EquippedStunts();
    const auto stunt = std::ranges::find(equipped, InputParams().ButtonCode, &UserStunts::EquippedStunt::Button);
    // An empty code marks a button without a stunt: it selects the empty state here and mutes
    // `Down`.
    _stuntCode = stunt == equipped.end() ? "" : stunt->Code;
    RestartEither(!_stuntCode.empty(), _activeState, _emptyState);
    _iconLoad = IconBinding::Show(*_icon, Client().Content->Stunts, _stuntCode);
}

void StuntButtonView::RefreshHint() const
{
    const StuntCheckModel& check = *InputParams().StuntCheckModel;
    // The required stunt is asked for only while the sequence is unfinished; the order of these
    // tests matters.
    const bool isAwaited =
        check.AirPanelState().Value() && !check.IsSequenceDone() && check.RequiredStunt() == _stuntCode;
    RestartEither(isAwaited, _stuntHintOn, _stuntHintOff);
}

void NitroButtonView::Init()
{
    _control.Make(BikeControlsTypes::Nitro, _button);
    AtDispose([this] { _control.Clear(); });

    const NitroRuntimeModel& nitro = *InputParams();
    nitro.CurrentFuel().Subscribe([this] { ShowFuel(); }).AddTo(Disposables());
    _enoughToStart.Subscribe([this](bool isEnough) { RestartEither(isEnough, _canStart, _cantStart); })
        .AddTo(Disposables());
    nitro.IsActive()
        .Subscribe([this](bool isActive) { RestartEither(isActive, _activeNitro, _deactiveNitro); })
        .AddTo(Disposables());
}

void NitroButtonView::ShowFuel()
{
    const NitroRuntimeModel& nitro = *InputParams();
    // Both bars share one scale: with a total maximum of 200, a capacity of 100 and 50 units of
    // fuel they fill to 0.5 and 0.25. The lower limit of 1 prevents a division by zero when there
    // is no meta model or its maximum is 0. As a float it also keeps the divisions from being cut
    // to whole numbers.
    const float largest = std::max(nitro.MetaModel() ? nitro.MetaModel()->NitroTotalMaxAmount() : 0, 1);
    _maxFuelBar->SetFillAmount(nitro.Capacity() / largest);
    _currentFuelBar->SetFillAmount(nitro.CurrentFuel().Value() / largest);
    _enoughToStart.SetValue(nitro.HasFuelToStart());
}

void StuntControlView::Init()
{
    InitStuntButtons();
    InitNitroButton();
}

void StuntControlView::InitStuntButtons()
{
    const Ref<StuntsSystem> stunts = InputParams().StuntsSystem;
    // Codes follow the order of the list, from 0, and are matched with the button number of the
    // equipped stunts. Reordering the list would move the stunts to other buttons.
    for (int code = 0; const Ref<StuntButtonView>& button : _stuntButtons)
    {
        // `Down` reads the control that `Init` makes, so this has to come first.
        button->Init({InputParams().StuntCheckModel, code++}).AddTo(Disposables());
        button->Down().Subscribe([stunts](int pressed) { stunts->SetStuntToPerform(pressed); }).AddTo(Disposables());
        // The release of any button withdraws the wanted stunt, even while another button is held.
        button->Up().Subscribe([stunts] { stunts->SetStuntToPerform(std::nullopt); }).AddTo(Disposables());
    }
    stunts->StuntsAvailable()
        .Subscribe([this](bool isInJump) {
            RestartEither(isInJump, _visibleState, _invisibleState);
            // Accelerating and braking are off for the length of the jump and come back when it
            // ends.
            InputParams().BikeInputUI->SetButtonsEnabled(
                !isInJump, {BikeControlsTypes::Accelerate, BikeControlsTypes::Decelerate});
        })
        .AddTo(Disposables());
}

void StuntControlView::InitNitroButton()
{
    const Params& params = InputParams();
    _nitroButton->Init(params.NitroModel).AddTo(Disposables());
    // Another bike can be equipped while the view is alive, so the button's visibility follows the
    // equipped id.
    Client()
        .User->Bikes()
        .EquippedBikeId()
        .Subscribe([this] { _nitroButton->GetSceneObject().SetActive(HasEquippedBikeNitro(Client())); })
        .AddTo(Disposables());

    _nitroButton->Pressed()
        .Filter([this] { return _nitroButton->IsRunning(); })
        .Subscribe([this] { StartNitro(); })
        .AddTo(Disposables());
    // Nitro ends when the button is let go, when it becomes inactive by itself, or when the player
    // enters the garage with the button still down.
    Streams::Merge(_nitroButton->Released(), params.NitroModel->IsActive().When(false),
                   params.Player->UserActiveState().When(UserActiveState::InGarage))
        .Subscribe([this] { StopNitro(); })
        .AddTo(Disposables());
}

void StuntControlView::StartNitro() const
{
    // Read before the start, so that the sound and the check below go by the fuel at the moment of
    // the press.
    const bool hasFuel = _nitroButton->EnoughToStart();
    hasFuel ? _pressNitroButtonAudio->Restart() : _pressNitroButtonAudio->Kill();
    InputParams().NitroSystem->StartNitro();
    // Read after `StartNitro`, so the button acts as the accelerator only if the nitro has really
    // become active. A press without enough fuel leaves it off.
    InputParams().BikeInputUI->SetNitroAsAccel(hasFuel && InputParams().NitroModel->IsActive().Value());
}

void StuntControlView::StopNitro() const
{
    _pressNitroButtonAudio->Kill();
    InputParams().NitroSystem->StopNitro();
    InputParams().BikeInputUI->SetNitroAsAccel(false);
}

TutorialTarget StuntControlView::NitroTutorialTarget() const
{
    return TutorialTarget(&UiRect::Of(*_nitroButton));
}

TutorialTarget StuntControlView::TutorialGetStuntButtonWithCode(std::string_view stuntCode) const
{
    // Finds the first button that carries this stunt; a stunt that is on none of them gives an
    // empty target.
    const auto button = std::ranges::find(_stuntButtons, stuntCode, &StuntButtonView::StuntCode);
    return button == _stuntButtons.end() ? TutorialTarget() : TutorialTarget(&UiRect::Of(**button));
}
}
