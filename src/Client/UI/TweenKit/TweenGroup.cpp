/*
 * Settles which animations a group commands and restarts them together. The members are gathered
 * at the first use and then kept, so a step added later is not picked up.
 */
#include "Client/UI/TweenKit/TweenGroup.h"

namespace Game
{
DESCRIBE_TYPE(TweenGroup, Component, FIELD(_tweens));
DESCRIBE_TYPE(TweenList, Component, FIELD(_tweens));

const TweenMembers& TweenComposite::Members() const
{
    if (!_members)
        _members = GatherMembers();
    return *_members;
}

void TweenComposite::OnDestroyed()
{
    // Without members there is nothing to kill, and asking for them would gather them during
    // destruction.
    if (_members)
        Kill();
}

void TweenGroup::Restart()
{
    Members().InitAll();
    Rewind();
    Play();
}

TweenMembers TweenGroup::GatherMembers() const
{
    if (!_tweens.empty())
        return TweenMembers::ByDelay(_tweens);
    std::vector<Ref<TweenGroupElement>> own = GetSceneObject().FindAll<TweenGroupElement>();
    // Copies belong to the template reference that made them, which plays them itself.
    std::erase_if(own, [](const Ref<TweenGroupElement>& element) { return element->IsCopy(); });
    return TweenMembers::ByDelay(std::move(own));
}
}
