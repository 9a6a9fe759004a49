/*
 * Decides when a component hears its lifecycle callbacks and when it takes part in the loop. Flags
 * change first, then CatchUp compares them with what the component was last told. It delivers
 * OnCreated once, then joins or leaves the loop just before OnEnabled or OnDisabled. OnStarted is
 * queued on joining and delivered by StartIfDue.
 */
#include "Engine/Scene/Component.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Scene/SceneTree.h"

namespace Engine
{
DESCRIBE(Component, FIELD(_enabled));

void Component::SetEnabled(bool enabled)
{
    // Before creation only the flag is stored; CatchUp reads it once OnCreated has returned.
    if (std::exchange(_enabled, enabled) != enabled && _isCreated)
        CatchUp();
}

void Component::Destroy()
{
    SceneTree::QueueDestruction(*this);
}

void Component::DestroyImmediate()
{
    SceneTree::Destroy(*this);
}

void Component::WatchTransform()
{
    _transform->_isWatched = true;
}

void Component::OnPhysicsStep()
{
    // Runs when nothing overrides it. JoinLoop reads this flag, so the next enabling does not
    // attach the hook again.
    _wantsSteps = false;
    _stepHook.Detach();
}

void Component::OnFrame()
{
    _wantsFrames = false;
    _frameHook.Detach();
}

void Component::OnLateFrame()
{
    _wantsLateFrames = false;
    _lateFrameHook.Detach();
}

void Component::CatchUp()
{
    const auto isActive = [this] { return _sceneObject->IsActiveInScene() && !_isDying; };
    if (!_isCreated)
    {
        if (_isBeingCreated || !isActive())
            return;
        // Keeps a nested CatchUp, as when OnCreated switches its own object, from creating twice.
        _isBeingCreated = true;
        Call(&Component::OnCreated);
        _isCreated = true;
    }

    const bool shouldRun = _enabled && isActive();
    if (std::exchange(_isRunning, shouldRun) == shouldRun)
        return;
    if (shouldRun)
    {
        // Comes first, so that if OnEnabled switches the component off, the nested LeaveLoop finds
        // the hooks and detaches them.
        JoinLoop();
        Call(&Component::OnEnabled);
    }
    else
    {
        LeaveLoop();
        Call(&Component::OnDisabled);
    }
}

void Component::JoinLoop()
{
    if (!_isStarted)
        SceneTree::QueueStart(*this);
    if (_wantsSteps)
        _stepHook.Attach(Phase::PhysicsStep, [](void* self) { static_cast<Component*>(self)->OnPhysicsStep(); }, this);
    if (_wantsFrames)
        _frameHook.Attach(Phase::Frame, [](void* self) { static_cast<Component*>(self)->OnFrame(); }, this);
    if (_wantsLateFrames)
        _lateFrameHook.Attach(Phase::LateFrame, [](void* self) { static_cast<Component*>(self)->OnLateFrame(); }, this);
}

void Component::LeaveLoop()
{
    _stepHook.Detach();
    _frameHook.Detach();
    _lateFrameHook.Detach();
}

void Component::StartIfDue()
{
    // A component that stopped before its turn keeps _isStarted false, so JoinLoop queues it
    // again.
    if (_isRunning && !std::exchange(_isStarted, true))
        Call(&Component::OnStarted);
}

void Component::Call(void (Component::*callback)())
{
    LogSink::Guard([=, this] { (this->*callback)(); });
}
}
