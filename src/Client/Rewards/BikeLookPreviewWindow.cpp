/*
 * Shows one item in two places, as a card and on the preview bike, which sideways drags turn; all
 * of it ends with the window's `Disposables()`.
 */
#include "Client/Rewards/BikeLookPreviewWindow.h"

#include "Client/Looks/LookCard.h"
#include "Client/Rewards/PreviewController.h"
#include "Client/UI/BikeControls/DragSensors.h"

namespace Game
{
DESCRIBE_TYPE(BikeLookPreviewWindow, Window, FIELD(_rawInputSource), FIELD(_card));

void BikeLookPreviewWindow::Init()
{
    const Ref<PreviewController> previews = InputParams().PreviewController;
    _card->Init(InputParams().Item).AddTo(Disposables());
    previews->ShowPreview(InputParams().Item).AddTo(Disposables());
    // The handler holds the controller itself, so it does not reach through the window.
    _rawInputSource->OnMoveX()
        .Subscribe([previews](float pixels) { previews->LobbyBikeModel().Drag(pixels); })
        .AddTo(Disposables());
}
}
