/*
 * Holds a physics body still and free of gravity until its first contact with another body, then
 * lets it drop, plays one clip picked at random and destroys the object after a delay. Creation
 * prepares the body and the subscription, and enabling puts the body to sleep. The contact wait
 * and the removal timer share one group.
 */
#include "Client/Environment/ActivateOnCollision.h"

#include "Client/City/GeneratorSupport.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Layers.h"
#include "Runtime/Extensions/CollectionExtensions.h"

namespace Game
{
DESCRIBE_TYPE(ActivateOnCollision, Component, FIELD(_body), FIELD(_hitClips), FIELD(_holder));

namespace
{
constexpr float SecondsToRemoval = 5;
}

void ActivateOnCollision::OnCreated()
{
    SceneObject& object = GetSceneObject();
    if (_hitClips.empty() && Zelt::Resources::AreAvailable())
        _hitClips = Zelt::Resources::LoadAll<AudioClip>("HitClips");
    if (!_body)
        _body = object.Find<RigidBody>() ? object.Find<RigidBody>() : &object.AddComponent<RigidBody>();
    _body->SetUsesGravity(false);
    _body->SetKinematic(false);
    // The ground that it stands on does not count.
    const auto isHit = [](const Contact& contact) { return contact.OtherBody != nullptr; };
    // `First` ends the subscription after one match, so a thing that is hit again adds no second
    // audio source or timer.
    _body->OnContactBegun().First(isHit).Subscribe([this] { Fall(); }).AddTo(_waits);
}

void ActivateOnCollision::OnEnabled()
{
    // Gravity is on once it has fallen, so enabling it again then does not freeze it in mid-air.
    if (!_body->UsesGravity())
        _body->Sleep();
}

void ActivateOnCollision::Fall()
{
    _body->SetUsesGravity(true);
    _body->GetSceneObject().SetLayer(Layers::Named("Fallen"));
    if (!_hitClips.empty())
    {
        AudioSource& source = GetSceneObject().AddComponent<AudioSource>();
        source.SetClip(GetRandomElement(_hitClips));
        source.SetSpatialBlend(1);
        source.Play();
    }
    Streams::Timer(SecondsToRemoval)
        .Subscribe([this] { (_holder ? *_holder : GetSceneObject()).DestroyImmediate(); })
        .AddTo(_waits);
}
}
