#include "Client/UI/Widgets/LoaderView.h"

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(LoaderView, Component, FIELD(_spinTween));

Disposable LoaderView::Cover(SceneObject& anchor)
{
    return Client().TemplatePool->Get(Catalogue::Get<LoaderView>("templates/ui/Loader"), {}, &anchor).AsDisposable();
}

void LoaderView::Init()
{
    RestartAsDisposable(_spinTween).AddTo(Disposables());
}
}
