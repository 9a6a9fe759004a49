/*
 * Loads a picture by its address, puts it on a mesh and turns that mesh with the main camera until
 * its tween ends or it is hidden. The load, the turning and the wait for the tween all belong to
 * `_showing`, so clearing that group ends them together.
 */
#include "Client/Player/Bike/Skin/EmoticonMesh.h"

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Sprite.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Texture.h"
#include "Engine/Rendering/Visuals/Visual.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Transform.h"

namespace Game
{
DESCRIBE_TYPE(EmoticonMesh, Component, FIELD(_meshRenderer), FIELD(_showTween));

void EmoticonMesh::Show(const std::string& emoticonAddress)
{
    // Has to come first: it clears the group that the new load is then added to.
    Hide();
    Disposable(Catalogue::Load(emoticonAddress, [this](AssetLoad& load) {
        if (const Ref<Sprite> picture = load.Get<Sprite>())
            Appear(*picture);
    })).AddTo(_showing);
}

void EmoticonMesh::Appear(const Sprite& picture)
{
    _meshRenderer->Properties.SetTexture("Pattern", &picture.AsTexture());
    _meshRenderer->SetEnabled(true);
    Streams::EveryLateFrame().Subscribe([this] { FaceCamera(); }).AddTo(_showing);
    RestartAsObservable(_showTween).Subscribe([this] { Hide(); }).AddTo(_showing);
}

void EmoticonMesh::Hide()
{
    _showing.Clear();
    if (_meshRenderer)
        _meshRenderer->SetEnabled(false);
}

bool EmoticonMesh::IsShowing() const
{
    return _meshRenderer->IsEnabled();
}

void EmoticonMesh::FaceCamera()
{
    // Copies the camera's rotation, so the picture lies parallel to the screen even at its edge.
    if (const Camera* camera = Camera::Main())
        GetTransform().SetRotation(camera->GetTransform().Rotation());
}
}
