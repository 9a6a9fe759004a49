// The gallery's page "Display": the riding display with its regions drawn in, and the parts that a ride seldom shows.

#include "Client/ClientComponent.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/BikeControls/BikeResetCounter.h"
#include "Client/UI/BikeControls/TurnWidget.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Effects/EffectViews.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Settings/Controls/ChoiceButtons.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"
#include "Workshop/Gallery/GalleryPlayer.h"

namespace Game
{
namespace
{
// Feeds the display with an invented run: the page itself is the `IFastTrackRun` that the monitor
// watches, and a timer moves its points on.
class DisplayPage final : public ClientComponent, public IFastTrackRun
{
    OBJECT_TYPE(DisplayPage)

private:
    static constexpr float RunSeconds = 90;
    static constexpr float RoundSeconds = 3;

    void OnStarted() override
    {
        // The player's constructor dereferences the client's content and window manager, so it is
        // made here, once those are set, and not together with the page.
        _player.emplace();
        _display->MoneyViews().Init({{"soft"}}).AddTo(Disposables());
        _display->UIEffectView().Init({Camera::Main()}).AddTo(Disposables());
        _fastTrack->Init({Streams::Return(Ref<IFastTrackRun>(this))}).AddTo(Disposables());
        Streams::Interval(RoundSeconds).StartWith().Subscribe([this] { PlayRound(); }).AddTo(Disposables());
        for (const Ref<SensitivityButton>& button : _sensitivities)
            button->Clicked().Subscribe([this](int index) { ChangeSensitivity(index); }).AddTo(Disposables());
        // No button has been clicked yet, so this call gives both the turn widget and the buttons
        // their first state.
        ChangeSensitivity(1);
    }

    void ChangeSensitivity(int index) const
    {
        _display->BikeUiProvider().BikeInputUi().GetTurnWidget().ChangeSensitivity(ControlType::Buttons, index);
        // Each button is set, not just the chosen one, so the earlier choice loses its mark.
        for (const Ref<SensitivityButton>& button : _sensitivities)
            button->SetSelected(button->Value() == index);
    }

    void PlayRound()
    {
        // Counts 1 to 8 and round again: 0 gives 1, 7 gives 8, and 8 % 8 + 1 gives 1. After the
        // first round it is never 0.
        _reached.SetValue(_reached.Value() % PointsCount() + 1);
        // 3 - 1 = 2 seconds, which leaves a second before the next round starts the counter again.
        _display->BikeUiProvider().ResetCounter().StartCounter(RoundSeconds - 1);
        for (const auto& damage : _display->UIEffectView().GetEffects<EffectFlyingTextView>(Vector3::Up))
            damage->Show(15);
    }

    const std::string& Code() const override { return GetSceneObject().Name(); }
    const ReadOnlyProperty<int>& PointsReachedCount() const override { return _reached; }
    int PointsCount() const override { return 8; }
    float SecondsLeft() const override
    {
        // The run repeats without end: at 100 seconds the remainder is 10, so 80 are left.
        return RunSeconds - Math::Repeat(static_cast<float>(Time::Now()), RunSeconds);
    }
    float NormalizedTimeLeft() const override { return SecondsLeft() / RunSeconds; }
    // Grows with the points, from 210 at the first to 280 at the eighth.
    int Reward() const override { return 200 + 10 * _reached.Value(); }

    Ref<WorldUiProvider> _display;
    Ref<FastTrackMissionMonitorView> _fastTrack;
    std::vector<Ref<SensitivityButton>> _sensitivities;

    std::optional<GalleryPlayer> _player;
    ReactiveProperty<int> _reached;
};
DESCRIBE_TYPE(DisplayPage, Component, FIELD(_display), FIELD(_fastTrack), FIELD(_sensitivities));
}
}
