/*
 * Sends the public operations of a step through one path that initialises it first, and clones
 * steps onto other objects.
 */
#include "Client/UI/TweenKit/TweenGroupElement.h"

#include "Engine/Base/Records.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
DESCRIBE_DERIVED(TweenGroupElement, Component, FIELD(_target));

Observable<> TweenGroupElement::OnStopped()
{
    return Streams::Return();
}

Ref<TweenGroupElement> TweenGroupElement::CopyTo(SceneObject& target) const
{
    const ObjectType& type = *GetType();
    std::unique_ptr<TweenGroupElement> copy(static_cast<TweenGroupElement*>(type.Create()));
    const void* settings = type.FieldsOf(const_cast<TweenGroupElement&>(*this));
    // Objects that the settings refer to are shared with the copy, not cloned.
    Records::CopyFields(type.Desc, settings, type.FieldsOf(*copy), [](Object* shared) { return shared; });
    // The field copy brought the original's target along. Once it is cleared, `Target()` gives the
    // object that the copy is attached to.
    copy->_target = nullptr;
    copy->_isCopy = true;
    return &static_cast<TweenGroupElement&>(target.Attach(std::move(copy)));
}

void TweenGroupElement::Run(void (TweenGroupElement::*operation)())
{
    InitIfNeeded();
    (this->*operation)();
}
}
