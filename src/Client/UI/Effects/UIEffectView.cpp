/*
 * Prewarms one copy of each effect template, then takes effects from the pool as children of this
 * layer.
 */
#include "Client/UI/Effects/UIEffectView.h"

#include "Engine/Rendering/Camera.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(UIEffectView, Component, FIELD(_effects));

void UIEffectView::Init()
{
    for (const Ref<EffectView>& original : _effects)
        Client().TemplatePool->Prewarm(*original, 1);
}

EffectView& UIEffectView::Spawn(const EffectView& original, Vector3 worldPosition)
{
    EffectView& effect = Client().TemplatePool->Get(original, {}, &GetSceneObject());
    effect.AsDisposable().AddTo(Disposables());
    // The effect decides what to do with the point: by default it moves there, while full-screen
    // covers ignore it.
    effect.OnSpawnEffect(InputParams().Camera->WorldToScreen(worldPosition));
    return effect;
}
}
