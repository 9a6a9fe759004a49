#pragma once

#include "Engine/Base/Loop.h"
#include "Engine/Base/ObjectType.h"

namespace Engine
{
class SceneObject;
class Transform;

/// A piece of behaviour or data on a scene object. Its fields and streams are usable from construction; its scene
/// object is known from `OnLoaded` and `OnCreated` on. An exception from a callback is logged and the caller goes on.
class Component : public Object
{
    RECORD(Component)

    SceneObject& GetSceneObject() const { return *_sceneObject; }
    Transform& GetTransform() const { return *_transform; }

    /// Whether the component itself is switched on, whatever its object is.
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    /// True between `OnEnabled` and `OnDisabled`: switched on, on an object that is active in its scene.
    bool IsRunning() const { return _isRunning; }

    /// Removes this component, not its object, at the end of the frame.
    void Destroy();
    /// Removes this component, not its object, at once. The memory stays until the end of the frame, so the caller may
    /// be the component itself.
    void DestroyImmediate();

protected:
    /// Called once, inside the call that first makes the object active, whether the component is enabled or not.
    virtual void OnCreated() {}
    /// Called when `IsRunning` becomes true, and `OnDisabled` when it ends. Always in pairs: a component that switches
    /// itself off while it is created hears neither.
    virtual void OnEnabled() {}
    virtual void OnDisabled() {}
    /// Called once, before the first frame or step callback.
    virtual void OnStarted() {}
    /// Called at the component's end, also if it was never created. References to what is destroyed with it still hold
    /// during the call.
    virtual void OnDestroyed() {}

    // Called on created components of active objects.
    virtual void OnApplicationPaused() {}
    virtual void OnApplicationResumed() {}
    virtual void OnApplicationQuitting() {}

    // Called for components that mirror the scene elsewhere. They may only take note: the tree is in the middle of a
    // change.

    /// The world pose changed. Told once, and not again before someone has read the world pose.
    virtual void OnTransformChanged() {}
    /// This object or one above it got another parent.
    virtual void OnParentChanged() {}
    /// A child came, left, changed its place in the order or its own active flag.
    virtual void OnChildrenChanged() {}
    virtual void OnLayerChanged() {}
    /// Asks to be told by `OnTransformChanged`, which costs nothing for objects where no component asks.
    void WatchTransform();

private:
    friend class Scene;
    friend class SceneObject;
    friend class SceneTree;
    friend class Transform;

    // While running. The versions here take the component off the loop's list for good, so only components that
    // override a callback pay for it; that is why they are private and cannot be called from an override.
    virtual void OnPhysicsStep();
    virtual void OnFrame();
    virtual void OnLateFrame();

    /// Delivers what the component has yet to hear about its present state.
    void CatchUp();
    void JoinLoop();
    void LeaveLoop();
    void StartIfDue();
    void Call(void (Component::*callback)());

    SceneObject* _sceneObject = nullptr;
    Transform* _transform = nullptr;
    LoopHook _stepHook;
    LoopHook _frameHook;
    LoopHook _lateFrameHook;
    bool _enabled = true;
    bool _isBeingCreated = false;
    bool _isCreated = false;
    bool _isRunning = false;
    bool _isStarted = false;
    bool _isDying = false;
    bool _wantsSteps = true;
    bool _wantsFrames = true;
    bool _wantsLateFrames = true;
};
}
