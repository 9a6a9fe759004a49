/*
 * Copies a template's steps onto a target at the first use and then plays the copies as one.
 * `OnStopped` and `Duration` call `InitIfNeeded` themselves, because they do not pass through
 * `Run` as the playing operations do.
 */
#include "Client/UI/TweenKit/TweenTemplateReference.h"

#include "Runtime/Extensions/SceneObjectExtensions.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_TYPE(TweenTemplate, Component);
DESCRIBE_TYPE(TweenTemplateReference, TweenGroupElement, FIELD(_tweenTemplate));

namespace
{
void CopySteps(const SceneObject& original, SceneObject& target, std::vector<Ref<TweenGroupElement>>& copies)
{
    // A step that cannot be copied adds a null here, which `ByDelay` removes.
    for (const Ref<TweenGroupElement>& element : original.FindAll<TweenGroupElement>())
        copies.push_back(element->CopyTo(target));
    // Descendants that have no name, or no namesake under the target, are skipped without a
    // message.
    for (const Ref<SceneObject>& descendant : EnumerateChildren(original, true))
        if (SceneObject* namesake = descendant->Name().empty() ? nullptr : target.FindChild(descendant->Name()))
            CopySteps(*descendant, *namesake, copies);
}
}

Observable<> TweenTemplateReference::OnStopped()
{
    InitIfNeeded();
    return _tweens.AllStopped();
}

float TweenTemplateReference::Duration()
{
    InitIfNeeded();
    return _tweens.LongestDuration();
}

void TweenTemplateReference::InitIfNeeded()
{
    // Marked before the template is checked, so a missing one is logged once and the reference
    // then has no members to play.
    if (std::exchange(_inited, true))
        return;
    if (!_tweenTemplate)
        return Log::Error("Not tween in object: " + GetSceneObject().Path(), this);
    std::vector<Ref<TweenGroupElement>> copies;
    CopySteps(_tweenTemplate->GetSceneObject(), Target(), copies);
    _tweens = TweenMembers::ByDelay(std::move(copies));
    _tweens.InitAll();
}

Ref<TweenGroupElement> TweenTemplateReference::CopyTo(SceneObject&) const
{
    Log::Error("An animation template cannot refer to another, as " + GetSceneObject().Path() + " does", this);
    return nullptr;
}
}
