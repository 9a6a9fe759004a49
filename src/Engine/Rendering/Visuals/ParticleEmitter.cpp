/*
 * Moves particles on the processor and draws them all as one mesh of quads, rebuilt whenever a
 * draw list asks. `Play` starts a run with the burst; each late frame then ages what is in the
 * air, spawns what the rates owe, and stops at `Duration`. `Spawn` is where particles are made and
 * the limit is kept. They are stored in world or object space as `IsInWorld` says, and the flag is
 * read again when drawing, so changing it makes living particles jump.
 */
#include "Engine/Rendering/Visuals/ParticleEmitter.h"

#include "Engine/Base/Time.h"
#include "Engine/Rendering/DrawList.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Transform.h"

namespace Engine
{
DESCRIBE_TYPE(ParticleEmitter, Visual, FIELD(PlaysWhenEnabled), FIELD(Duration), FIELD(Burst), FIELD(RateOverTime),
              FIELD(RateOverDistance), FIELD(MaxParticles), FIELD(IsInWorld), FIELD(Radius), FIELD(Spread),
              FIELD(Lifetime), FIELD(Speed), FIELD(Size), FIELD(InheritedShare), FIELD(Acceleration), FIELD(Drag),
              FIELD(Stretch), FIELD(Tumble), FIELD(SizeOverLife), FIELD(ColorOverLife));

namespace
{
/// Not a whole number, so that a tumbling particle is seen edge on at ever other angles.
constexpr float FlipsPerTurn = 1.7f;
}

void ParticleEmitter::Play()
{
    if (std::exchange(_isEmitting, true))
        return;
    _playedSeconds = 0;
    _owed = 0;
    // Otherwise the first frame would count the way from where the last run ended, and strew
    // particles along it.
    _lastPosition = GetTransform().Position();
    Emit(Burst);
}

void ParticleEmitter::Emit(int count)
{
    for (int i = 0; i < std::min(count, MaxParticles); ++i)
        Spawn(GetTransform().Position());
}

void ParticleEmitter::OnEnabled()
{
    Visual::OnEnabled();
    if (PlaysWhenEnabled)
        Play();
}

void ParticleEmitter::OnDisabled()
{
    Visual::OnDisabled();
    Stop();
    Clear();
}

void ParticleEmitter::OnLateFrame()
{
    // Comes before the return, so that particles outlive `Stop`, and before spawning, so that new
    // ones are first drawn at age 0.
    Age(Time::Delta());
    if (!_isEmitting)
        return;

    const Vector3 position = GetTransform().Position();
    // At 10 a second, frames of 0.016 s owe 0.16 each. The seventh reaches 1.12, spawns one
    // particle and carries 0.12 over.
    _owed += RateOverTime * Time::Delta() + RateOverDistance * Distance(_lastPosition, position);
    const int count = std::min(Math::FloorToInt(_owed), MaxParticles);
    // Only the fraction is kept, so particles beyond the limit are dropped and not made up for
    // later. A sum that is no finite number would stay so for good, hence the reset.
    _owed = std::isfinite(_owed) ? _owed - std::floor(_owed) : 0;
    // Spreads them over the way since the last frame, so a fast object leaves no clumps: four sit
    // at 1/4, 2/4, 3/4 and the end. The start is left out, as the last frame ended there.
    for (int i = 1; i <= count; ++i)
        Spawn(Lerp(_lastPosition, position, static_cast<float>(i) / count));
    _lastPosition = position;

    _playedSeconds += Time::Delta();
    if (Duration && _playedSeconds >= *Duration)
        Stop();
}

// `origin` counts only for particles kept in the world; the others start around the object's own
// origin.
void ParticleEmitter::Spawn(Vector3 origin)
{
    if (ParticleCount() >= MaxParticles)
        return;
    // An even draw of the cosine, not of the angle, covers the cone evenly instead of crowding its
    // axis. A spread of 180 draws from -1 to 1, the whole sphere.
    const float ahead = _random.Range(std::cos(Math::Radians(Spread)), 1.0f);
    // The sine that belongs to the cosine `ahead`, which gives a direction of length 1. Rounding
    // could push the difference just below zero, where the root is no number.
    const Vector2 aside = _random.PointInCircle().Normalized() * std::sqrt(std::max(0.0f, 1 - ahead * ahead));
    const Vector3 velocity = Vector3::FromXY(aside, ahead) * _random.Range(Speed.X, Speed.Y);
    const Vector3 offset = _random.PointInBall() * Radius;
    const Vector3 inWorld = GetTransform().DirectionToWorld(velocity) + SourceVelocity * InheritedShare;
    _particles.push_back({.Position = IsInWorld ? origin + offset : offset,
                          .Velocity = IsInWorld ? inWorld : velocity,
                          .Size = _random.Range(Size.X, Size.Y),
                          .Lifetime = _random.Range(Lifetime.X, Lifetime.Y)});
    if (Tumble <= 0)
        return;
    _particles.back().Angle = _random.Range(0.0f, 2 * Math::Pi);
    _particles.back().Spin = _random.Range(-Tumble, Tumble) * 2 * Math::Pi;
}

void ParticleEmitter::Age(float seconds)
{
    // Decay by a power of e does not depend on how time is cut into frames: a drag of 1 leaves 37
    // % of the speed after a second.
    const float kept = std::exp(-Drag * seconds);
    for (Particle& particle : _particles)
    {
        particle.Age += seconds;
        particle.Velocity = (particle.Velocity + Acceleration * seconds) * kept;
        particle.Position += particle.Velocity * seconds;
        particle.Angle += particle.Spin * seconds;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.Age >= particle.Lifetime; });
}

ParticleEmitter::Look ParticleEmitter::LookOf(int index) const
{
    const Particle& particle = _particles[index];
    const float life = Math::InverseLerp(0, particle.Lifetime, particle.Age);
    const float size = particle.Size * (SizeOverLife.IsEmpty() ? 1 : SizeOverLife.Evaluate(life));
    return {particle.Position, size, ColorOverLife.Evaluate(life)};
}

void ParticleEmitter::AddTo(DrawList& list)
{
    if (_particles.empty() || !IsSeenByCameras)
        return;
    const Matrix4& toWorld = IsInWorld ? Matrix4::Identity : GetTransform().LocalToWorld();
    const Vector3 screenNormal = list.EyeRotation() * Vector3::Back;
    const Vector3 screenRight = list.EyeRotation() * Vector3::Right;
    const Vector3 screenUp = list.EyeRotation() * Vector3::Up;

    MeshData data;
    for (int index = 0; index < ParticleCount(); ++index)
    {
        const Particle& particle = _particles[index];
        const auto [position, size, color] = LookOf(index);
        const Vector3 center = toWorld.TransformPoint(position);
        // Only across the line of sight does a streak that flies past the camera point away from the vanishing point.
        const Vector3 normal = Stretch > 0 ? (list.Eye() - center).Normalized() : screenNormal;
        // The part of the motion that lies in the plane of the quad; a particle flying straight at
        // the eye gets no streak.
        const Vector3 streak = ProjectOnPlane(toWorld.TransformVector(particle.Velocity) * Stretch, normal);
        const Vector3 turned = screenRight * std::cos(particle.Angle) + screenUp * std::sin(particle.Angle);
        // Without a usable streak to lie along, the quad is turned in the screen's plane by the
        // particle's angle.
        const Vector3 right = streak.Length() > Math::ShortestDirection ? streak.Normalized() : turned;
        const Vector3 width = right * size + streak;
        // The cosine narrows the quad as if it flipped over. Without tumbling the angle is 0 and
        // the height stays whole.
        const Vector3 height = Cross(right, normal) * (size * std::abs(std::cos(particle.Angle * FlipsPerTurn)));
        const Vector3 corner = center - (width + height) / 2;

        const auto first = static_cast<uint32_t>(data.Positions.size());
        // The corners go around the quad, so both triangles share the diagonal from the first to
        // the third.
        for (const Vector2 uv : {Vector2::Zero, Vector2::Up, Vector2::One, Vector2::Right})
        {
            data.Positions.push_back(corner + width * uv.X + height * uv.Y);
            data.Uvs.push_back(uv);
        }
        data.Colors.insert(data.Colors.end(), 4, color);
        data.Indices.insert(data.Indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    if (!Material)
        Material = Catalogue::Get<Engine::Material>("materials/Puff");
    _mesh.SetData(std::move(data));
    list.Add(*this, {.Mesh = _mesh});
}
}
