#include "Client/UI/Windows/CityLoadingWindow.h"

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Slider.h"

namespace Game
{
DESCRIBE_TYPE(CityLoadingWindow, Window, FIELD(_loadingBar), FIELD(_loadingTween));

namespace
{
// Behind the window the frame rate does not matter, and the nearest sectors are enough to set off.
constexpr int SectorsPerFrameWhileCovered = 100;
constexpr float LoadingRatioWhileCovered = 0.4f;
constexpr int SectorsPerFrameWhileRiding = 50;
constexpr float LoadingRatioWhileRiding = 1;
}

void CityLoadingWindow::Init()
{
    RestartAsDisposable(_loadingTween).AddTo(Disposables());
    _loadingBar->SetValue(0);
    InputParams().SectorManager->SortSectors(InputParams().Player->Position());

    if (InputParams().Environment->IsLoaded())
        LoadSectors();
    else
        InputParams().Environment->Loaded().First().Subscribe([this] { LoadSectors(); }).AddTo(Disposables());
}

void CityLoadingWindow::LoadSectors()
{
    ISectorLoading& sectors = *InputParams().SectorManager;
    sectors.SetLoadingPriority(SectorsPerFrameWhileCovered, LoadingRatioWhileCovered);
    sectors.LoadProgress()
        .Subscribe([this](float progress) { _loadingBar->SetValue(std::max(_loadingBar->Value(), progress)); })
        .AddTo(Disposables());
    sectors.Loaded().First().Subscribe([this] { OnSectorsLoaded(); }).AddTo(Disposables());
}

void CityLoadingWindow::OnSectorsLoaded()
{
    InputParams().SectorManager->SetLoadingPriority(SectorsPerFrameWhileRiding, LoadingRatioWhileRiding);
    Close();
}
}
