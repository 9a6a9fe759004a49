/*
 * Reports objects that are destroyed while their disposal is still awaited, and empties callback
 * fields as it runs them. A flag raised in EndTasks and lowered in EndSystems mutes the report
 * between those phases.
 */
#include "Runtime/DisposeUtils.h"

#include "Engine/Scene/SceneObject.h"
#include "Runtime/Log.h"

namespace Game
{
namespace
{
constinit bool isResetting = false;
const LoopHook resetBegins(Phase::EndTasks, [] { isResetting = true; });
const LoopHook resetEnds(Phase::EndSystems, [] { isResetting = false; });
}

void DisposeUtils::EnsureIsDisposed(const ICustomDisposable& disposable, const SceneObject& sceneObject)
{
    if (disposable.OnDispose() && !isResetting)
        Log::Error("<b>" + sceneObject.Name() + "</b> was not disposed before destruction.", &sceneObject);
}

void DisposeUtils::InvokeAndSetNull(std::function<void()>& callback)
{
    // The field is empty before the call, so the callback can store a successor in it without
    // losing it.
    if (const auto taken = std::exchange(callback, nullptr))
        taken();
}
}
