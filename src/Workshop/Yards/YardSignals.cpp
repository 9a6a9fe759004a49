// What makes triggers and ways visible in the scene PhysicsYard.

#include "Engine/Base/Time.h"
#include "Engine/Navigation/NavigationArea.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Visuals/Ribbons.h"
#include "Engine/Scene/Transform.h"
#include "Runtime/Game.h"

namespace Game
{
/// Lights a visual while anything is in a trigger, and lets it fade afterwards.
class TriggerLamp final : public Component
{
    OBJECT_TYPE(TriggerLamp)

private:
    static constexpr float FadeSeconds = 0.7f;

    void OnCreated() override
    {
        _dark = _visual->Tint;
        _trigger->OnTriggerStaying().Subscribe([this] { _brightness = 1; }).AddTo(_subscriptions);
    }

    void OnFrame() override
    {
        _visual->Tint = Lerp(_dark, _lit, _brightness);
        _brightness = Math::MoveTowards(_brightness, 0, Time::Delta() / FadeSeconds);
    }

    Ref<Collider> _trigger;
    Ref<Visual> _visual;
    Color _lit;
    Color _dark;
    float _brightness = 0;
    DisposableGroup _subscriptions;
};
DESCRIBE_TYPE(TriggerLamp, Component, FIELD(_trigger), FIELD(_visual), FIELD(_lit));

/// Draws the way over the navigation mesh from its object to another.
class WayLine final : public Component
{
    OBJECT_TYPE(WayLine)

private:
    static constexpr int MostCorners = 64;

    void OnStarted() override
    {
        std::vector<Vector3>& corners = _line->Points;
        corners.resize(MostCorners);
        corners.resize(_area->GetMesh().FindPath(GetTransform().Position(), _goal->Position(), corners).CornerCount);
    }

    Ref<NavigationArea> _area;
    Ref<Transform> _goal;
    Ref<LineVisual> _line;
};
DESCRIBE_TYPE(WayLine, Component, FIELD(_area), FIELD(_goal), FIELD(_line));
}
