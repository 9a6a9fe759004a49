/*
 * Turns a skin's nitro state into flames on its exhausts and a patterned trail. Flames are made
 * from the template when burning first starts, and setters called earlier reach none of them; the
 * colour is therefore kept in _fireColor and handed over at each change of intensity. Direction
 * and velocity are not kept here, so they have to be sent again while nitro burns. Each flame
 * eases its own size and swing per frame from what it was last told.
 */
#include "Client/Nitro/NitroVfxController.h"

#include "Engine/Base/Time.h"
#include "Engine/Canvas/Sprite.h"
#include "Engine/Rendering/Texture.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"
#include "Engine/Scene/Instantiate.h"

namespace Game
{
DESCRIBE_TYPE(NitroVfxRibbonsController, Component, FIELD(_flame), FIELD(_tinted), FIELD(_emitters));
DESCRIBE(NitroVfxController::TrailPair, FIELD(Shape), FIELD(Icon), FIELD(Stretch));
DESCRIBE_TYPE(NitroVfxController, Component, FIELD(_skin), FIELD(_flameTemplate), FIELD(_trail), FIELD(_trails));

namespace
{
constexpr float GrowingSeconds = 0.12f;
/// To the outside of a turn: degrees, and degrees a second.
constexpr float Swing = 16;
constexpr float SwingSpeed = 120;
/// In m/s. At this speed the wind has bent the flame half way from its exhaust's line to the bike's wake.
constexpr float BendingSpeed = 15;
}

void NitroVfxRibbonsController::SetColor(Color color) const
{
    for (const Ref<Visual>& visual : _tinted)
        visual->Tint = color;
}

void NitroVfxRibbonsController::SetActivity(bool isActive)
{
    _isActive = isActive;
    for (const Ref<ParticleEmitter>& emitter : _emitters)
        isActive ? emitter->Play() : emitter->Stop();
}

void NitroVfxRibbonsController::SetVelocity(Vector3 velocity)
{
    _velocity = velocity;
    for (const Ref<ParticleEmitter>& emitter : _emitters)
        emitter->SourceVelocity = velocity;
}

void NitroVfxRibbonsController::OnFrame()
{
    // Growing and shrinking take the same time: a frame of 0.03 s changes the size by 0.03 / 0.12,
    // a quarter of the whole.
    _size = Math::MoveTowards(_size, _isActive ? 1 : 0, Time::Delta() / GrowingSeconds);
    _flame->GetSceneObject().SetActive(_size > 0);
    if (_size == 0)
        return;
    _swing = Math::MoveTowards(_swing, Swing * static_cast<float>(_direction), SwingSpeed * Time::Delta());
    // At rest this is the exhaust's own line, 15 long. A bike moving at 15 m/s adds a vector of
    // equal length against its way, so the sum lies half way between the two; the faster it goes,
    // the more the second one prevails.
    const Vector3 wake = GetTransform().Forward() * BendingSpeed - _velocity;
    _flame->SetRotation(Quaternion::FromAngleAxis(_swing, Vector3::Up) * Quaternion::LookRotation(wake));
    _flame->SetLocalScale(Vector3::One * _size);
}

void NitroVfxRibbonsController::OnDisabled()
{
    // A flame that is enabled again grows from nothing instead of appearing at its old size.
    _size = 0;
}

const std::vector<Ref<NitroVfxRibbonsController>>& NitroVfxController::Flames()
{
    if (_flames.empty())
        for (const Ref<Transform>& exhaust : _skin->NitroAnchors())
            _flames.emplace_back(&Instantiate(*_flameTemplate, {.Parent = &exhaust->GetSceneObject()}));
    return _flames;
}

void NitroVfxController::UpdateFire(Color color)
{
    _fireColor = color;
    for (const auto& flame : _flames)
        flame->SetColor(color);
}

void NitroVfxController::UpdateShape(const std::string& traceShape, Color traceColor)
{
    const auto pair = std::ranges::find(_trails, traceShape, &TrailPair::Shape);
    _hasShape = pair != _trails.end();
    if (_hasShape)
    {
        _trail->Properties.SetTexture("Pattern", &pair->Icon->AsTexture());
        _trail->Stretch = pair->Stretch;
        _trail->Tint = traceColor;
    }
    // Starts or stops the trail for the new shape, while the burning state stays as it was.
    SetIntensity(_isBurning);
}

void NitroVfxController::SetIntensity(bool isActive)
{
    _isBurning = isActive;
    // Only a start may create flames. Stopping goes through those that exist, so a skin that never
    // burned stays without any.
    for (const auto& flame : isActive ? Flames() : _flames)
    {
        flame->SetColor(_fireColor);
        flame->SetActivity(isActive);
    }
    isActive&& _hasShape ? _trail->Play() : _trail->Stop();
}

void NitroVfxController::SetDirection(int direction)
{
    for (const auto& flame : _flames)
        flame->SetDirection(direction);
}

void NitroVfxController::SetVelocity(Vector3 velocity)
{
    _trail->SourceVelocity = velocity;
    for (const auto& flame : _flames)
        flame->SetVelocity(velocity);
}
}
