/*
 * Keeps a list of the colliders known to be inside the trigger; each entry or exit edits that
 * list, and the reverb object is then on exactly when the list is not empty.
 */
#include "Client/Audio/ReverbAreaHandler.h"

#include "Engine/Physics/Collider.h"

namespace Game
{
DESCRIBE_TYPE(ReverbAreaHandler, Component, FIELD(_reverbArea), FIELD(_trigger));

void ReverbAreaHandler::OnEnabled()
{
    _inside.clear();
    _reverbArea->SetActive(false);
    _trigger->OnTriggerEntered().Subscribe([this](Ref<Collider> other) { Note(other, true); }).AddTo(Disposables());
    _trigger->OnTriggerLeft().Subscribe([this](Ref<Collider> other) { Note(other, false); }).AddTo(Disposables());
}

void ReverbAreaHandler::Note(Ref<Collider> collider, bool isInside)
{
    // The collider is taken out even when it enters, so a repeated entry cannot list it twice.
    std::erase_if(_inside, [&](Ref<Collider> known) { return !known || !known->IsRunning() || known == collider; });
    if (isInside)
        _inside.push_back(collider);
    _reverbArea->SetActive(!_inside.empty());
}
}
