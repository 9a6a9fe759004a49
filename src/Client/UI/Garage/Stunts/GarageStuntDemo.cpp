/*
 * Starts and stops a stunt on the stage and swaps the two buttons to match. The stage is shown in
 * Init and hidden at disposal. A showing ends when Play delivers or when the stop button is
 * pressed, and both ways bring the start button back.
 */
#include "Client/UI/Garage/Stunts/GarageStuntDemo.h"

#include "Client/UI/Garage/Stunts/StuntDemoAnimation.h"
#include "Engine/Canvas/Button.h"

namespace Game
{
DESCRIBE_TYPE(GarageStuntDemo, Component, FIELD(_startButton), FIELD(_stopButton));

void GarageStuntDemo::Init()
{
    _startButton->Clicked().Subscribe([this] { OnStartButtonClicked(); }).AddTo(Disposables());
    _stopButton->Clicked().Subscribe([this] { OnStopButtonClicked(); }).AddTo(Disposables());
    InputParams().StuntDemo->Show(InputParams().BikeId);
    ShowPlaying(false);
    AtDispose([this] {
        _play.Clear();
        _stuntCode.clear();
        if (const Ref<StuntDemoAnimation> stage = InputParams().StuntDemo)
            stage->Hide();
    });
}

void GarageStuntDemo::OnStartButtonClicked()
{
    ShowPlaying(true);
    _play = InputParams().StuntDemo->Play(_stuntCode).Subscribe([this] { ShowPlaying(false); });
}

void GarageStuntDemo::OnStopButtonClicked()
{
    // The subscription is dropped before Stop, so that nothing delivered by stopping reaches its
    // callback.
    _play.Clear();
    InputParams().StuntDemo->Stop();
    ShowPlaying(false);
}

void GarageStuntDemo::ShowPlaying(bool isPlaying) const
{
    _startButton->GetSceneObject().SetActive(!isPlaying);
    _stopButton->GetSceneObject().SetActive(isPlaying);
}
}
