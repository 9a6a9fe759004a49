/*
 * Turns the application's pause and resume callbacks into one stream, which all callers share
 * through a single listener component.
 */
#include "Client/Tools/ApplicationPauseObserver.h"

#include "Engine/Base/Format.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Scene/SceneObject.h"
#include "Runtime/Log.h"

namespace Game
{
namespace
{
class PauseListener final : public Component
{
public:
    ReactiveCommand<bool> Paused;

private:
    void OnApplicationPaused() override { Tell(true); }
    void OnApplicationResumed() override { Tell(false); }

    void Tell(bool isPaused)
    {
        Log::Info(Format("isPaused = {0}", isPaused));
        Paused.Execute(isPaused);
    }
};
}

Observable<bool> ApplicationPauseObserver::Paused()
{
    // Created on the first call, and again if the Ref has become empty; later calls return the
    // same listener's stream.
    static Ref<PauseListener> listener;
    if (!listener)
        listener = &SceneObject::Create("ApplicationPauseObserver").AddComponent<PauseListener>();
    return listener->Paused;
}
}
