#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/BikeControls/BikeInputButton.h"
#include "Runtime/Made.h"

namespace Engine
{
class Image;
}

namespace Game
{
class BikeInputUi;
class IPlayer;
class NitroRuntimeModel;
class NitroSystem;
class StuntCheckModel;
class StuntsSystem;
class TweenAnimation;

struct StuntButtonViewParams
{
    Ref<Game::StuntCheckModel> StuntCheckModel;
    int ButtonCode = 0;
};

/// One of the three stunt buttons, held by a finger or by its key. It shows the stunt that is equipped on it, and
/// lights up while a stunt check waits for that stunt.
class StuntButtonView final : public ClientInitializableComponent<StuntButtonViewParams>
{
    GAME_COMPONENT(StuntButtonView, StuntButtonViewParams)

    /// Empty if none is equipped.
    const std::string& StuntCode() const { return _stuntCode; }

    // Streams of the present use.
    /// The button's code; never for an empty one.
    Observable<int> Down() const;
    Observable<> Up() const { return _control->Released(); }

private:
    void Init() override;
    void Refresh();
    void RefreshHint() const;

    Ref<PressableButton> _button;
    Ref<Image> _icon;
    Ref<TweenAnimation> _audioOnClickTween;
    Ref<TweenAnimation> _activeState;
    Ref<TweenAnimation> _emptyState;
    Ref<TweenAnimation> _stuntHintOn;
    Ref<TweenAnimation> _stuntHintOff;

    std::string _stuntCode;
    Made<BikeInputButton> _control;
    DisposableSlot _iconLoad;
};

/// The nitro button, with the tank as a ring around it.
class NitroButtonView final : public ClientInitializableComponent<Ref<NitroRuntimeModel>>
{
    GAME_COMPONENT(NitroButtonView, Ref<NitroRuntimeModel>)

    bool EnoughToStart() const { return _enoughToStart.Value(); }
    // Streams of the present use.
    Observable<> Pressed() const { return _control->Clicked(); }
    Observable<> Released() const { return _control->Released(); }

private:
    void Init() override;
    void ShowFuel();

    Ref<PressableButton> _button;
    /// The tank of this bike, and what is in it, as shares of the largest tank that the bike can have.
    Ref<Image> _maxFuelBar;
    Ref<Image> _currentFuelBar;
    Ref<TweenAnimation> _canStart;
    Ref<TweenAnimation> _cantStart;
    Ref<TweenAnimation> _activeNitro;
    Ref<TweenAnimation> _deactiveNitro;

    ReactiveProperty<bool> _enoughToStart;
    Made<BikeInputButton> _control;
};

struct StuntControlViewParams
{
    Ref<IPlayer> Player;
    Ref<Game::StuntsSystem> StuntsSystem;
    Ref<Game::NitroSystem> NitroSystem;
    Ref<NitroRuntimeModel> NitroModel;
    Ref<Game::StuntCheckModel> StuntCheckModel;
    Ref<BikeInputUi> BikeInputUI;
};

/// The buttons for stunts and nitro, "templates/stunts/Controls". For the length of a jump the stunt buttons are shown
/// and the pedals locked; while nitro burns its button is the throttle too.
class StuntControlView final : public ClientInitializableComponent<StuntControlViewParams>
{
    GAME_COMPONENT(StuntControlView, StuntControlViewParams)

    /// Where points fly to, as they fill the tank.
    Ref<Transform> NitroTransform() const { return &_nitroButton->GetTransform(); }

    // Both can only be pointed at.
    TutorialTarget NitroTutorialTarget() const;
    /// Nothing if no button has that stunt.
    TutorialTarget TutorialGetStuntButtonWithCode(std::string_view stuntCode) const;

private:
    void Init() override;
    void InitStuntButtons();
    void InitNitroButton();
    void StartNitro() const;
    void StopNitro() const;

    /// In the order of the buttons' codes.
    std::vector<Ref<StuntButtonView>> _stuntButtons;
    Ref<NitroButtonView> _nitroButton;
    Ref<TweenAnimation> _visibleState;
    Ref<TweenAnimation> _invisibleState;
    Ref<TweenAnimation> _pressNitroButtonAudio;
};

/// Whether the bike that the player has equipped has a tank for nitro.
bool HasEquippedBikeNitro(const ClientServices& client);
}
