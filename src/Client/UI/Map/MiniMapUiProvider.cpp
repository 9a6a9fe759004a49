/*
 * Connects the mini-map with its surroundings: a button that opens the large map, a north sign and
 * an icon for the connection. The button needs both a way to open the map and the tutorial's
 * permission.
 */
#include "Client/UI/Map/MiniMapUiProvider.h"

#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Map/MiniMap.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Graphic.h"
#include "Engine/Scene/Palette.h"
#include "MetaNetwork/NakamaClient.h"

namespace Game
{
DESCRIBE_TYPE(MiniMapUiProvider, Component, FIELD(_miniMap), FIELD(_button), FIELD(_rotateAnchor),
              FIELD(_northImageAnchor), FIELD(_connectionIcon));

void MiniMapUiProvider::Init()
{
    _miniMap->Init(InputParams().Map).AddTo(Disposables());
    _miniMap->Heading().Subscribe([this](float heading) { ShowNorth(heading); }).AddTo(Disposables());

    // Hidden until the tutorial step allows it, and for good if there is no OpenMap.
    _button->GetSceneObject().SetActive(false);
    if (InputParams().OpenMap)
        Client()
            .Tutorial->UnblockOnStep(TutorialIndex::BikeCollect)
            .Subscribe([this] { _button->GetSceneObject().SetActive(true); })
            .AddTo(Disposables());
    _button->Clicked().Subscribe([this] { OpenMinimap(); }).AddTo(Disposables());
    // The opened window does not outlive this object.
    AtDispose([this] { _mapWindow.Clear(); });

    const auto tint = [this](bool isConnected) {
        _connectionIcon->SetColor(Palette::Named(isConnected ? "Text" : "Danger"));
    };
    // Without a client the icon keeps the colour it has.
    if (Client().NakamaClient)
        Client().NakamaClient->IsSocketConnected().Subscribe(tint).AddTo(Disposables());
}

void MiniMapUiProvider::OpenMinimap()
{
    // Checked again at the click, and without OpenMap there is nothing to call.
    if (!InputParams().OpenMap || !Client().Tutorial->IsAllowedOnStep(TutorialIndex::BikeCollect))
        return;
    // The window is used again, so the last showing must end before the next begins.
    _mapWindow.Clear();
    _mapWindow = InputParams().OpenMap();
}

void MiniMapUiProvider::ShowNorth(float heading) const
{
    _rotateAnchor->SetLocalRotation(Quaternion::FromEuler(0, 0, heading));
    // The sign's anchor is set upright after _rotateAnchor has turned, so that the sign travels
    // round the rim without tilting.
    _northImageAnchor->SetRotation(Quaternion());
}
}
