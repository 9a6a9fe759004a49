#pragma once

#include "Engine/Base/Ref.h"
#include "Engine/Physics/Simulation/Probing.h"

#include <vector>

namespace Engine
{
class Collider;
class WheelCollider;
}

namespace Engine::Simulation
{
class BodyState;
struct Search;

/// The wheels of one dynamic body.
///
/// After each move, one ray for each wheel finds the ground. It is reported to the game, and is the plane that the
/// wheel presses on in the next step. The damper sees only the body's speed towards that plane, so a seam or a kerb
/// gives no kick, however fast it is crossed.
class Suspension
{
public:
    explicit Suspension(BodyState& body) : _body(&body) {}

    const BodyState& Body() const { return *_body; }
    void Add(WheelCollider& wheel) { _struts.push_back({&wheel}); }
    static void LiftOff(WheelCollider& wheel);

    /// Before the body moves: adds what springs, dampers and end stops give to its velocities.
    void Push();
    /// After it has moved: finds the ground, and lifts the body out where it rose faster than the wheel could yield.
    void Settle();

private:
    struct Motion
    {
        btVector3 Linear{0, 0, 0};
        btVector3 Angular{0, 0, 0};
    };

    /// One wheel against the plane under it.
    struct Strut
    {
        /// The speed away from the ground.
        float SpeedOf(const Motion& motion) const { return Normal.dot(motion.Linear) + Lever.dot(motion.Angular); }
        /// Changes the impulse of this round to `impulse`; a wheel cannot pull.
        void SetImpulse(float impulse, Motion& motion);

        WheelCollider* Wheel = nullptr;
        bool SeesGround = false;
        Ref<Collider> Ground;
        btVector3 Point{0, 0, 0};
        btVector3 Normal{0, 1, 0};
        /// Where the hub would have to be to touch; beyond the suspension's distance in the air, below 0 past the stop.
        float Extension = 0;
        /// The cosine between the normal and the suspension's axis.
        float Cosine = 1;
        float GroundSpeed = 0;
        /// The share of the body's mass that rests on this wheel.
        float Share = 0;

        btVector3 Lever{0, 0, 0};
        /// What one newton second does to the body, and to `SpeedOf`.
        Motion Response;
        float Yield = 0;
        float Impulse = 0;
        float StepImpulse = 0;
    };

    void FindGround();
    void FindGround(Strut& strut, const btVector3& top, const btVector3& up);
    static btVector3 NormalToStandOn(const Strut& strut, const ShapeHit& hit, const Search& search);
    int SubStepCount() const;
    void PushWithSprings(Motion& motion);
    /// Pushes until each wheel leaves the ground at least as fast as `leastSpeed(strut)`.
    void PushRigidly(Motion& motion, float (*leastSpeed)(const Strut&));
    void Report();

    BodyState* _body;
    std::vector<Strut> _struts;
    bool _hasLooked = false;
};
}
