/*
 * Supplies the component and the asset that the tests load, link and watch. Each engine callback
 * of a Probe goes through Hear, which adds to one shared record and then runs what a test has put
 * into Inside, so a test can act in the middle of a callback.
 */
#pragma once

#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Scene/Scene.h"
#include "Support/EngineTest.h"

namespace Testing
{
class IProbe
{
public:
    virtual ~IProbe() = default;
};

class ProbeSettings final : public Engine::Asset
{
    OBJECT_TYPE(ProbeSettings)

    int Level = 0;
    Engine::Ref<ProbeSettings> Next;
    Engine::Ref<Engine::SceneObject> User;
};

/// Writes down each callback it hears as "object.callback".
class Probe final : public IProbe, public Engine::Component
{
    OBJECT_TYPE(Probe)

    static std::string TakeHeard() { return std::exchange(_heard, {}); }
    // Reads through the reference, so the result is right only if the partner's own fields were
    // filled in before this runs.
    void OnLoaded() { PartnerNumber = Partner ? Partner->Number : 0; }

    int Number = 0;
    int PartnerNumber = 0;
    Engine::Ref<Probe> Partner;
    std::vector<Engine::Ref<IProbe>> Others;
    Engine::Ref<ProbeSettings> Settings;
    /// Runs inside the callback of that name.
    std::map<std::string, std::function<void()>> Inside;

private:
    void OnCreated() override { Hear("created"); }
    void OnEnabled() override { Hear("enabled"); }
    void OnDisabled() override { Hear("disabled"); }
    void OnStarted() override { Hear("started"); }
    void OnDestroyed() override { Hear("destroyed"); }
    void OnPhysicsStep() override { Hear("step"); }
    void OnFrame() override { Hear("frame"); }
    void OnLateFrame() override { Hear("late"); }
    void OnApplicationPaused() override { Hear("paused"); }
    void Hear(const std::string& callback);

    // Shared by the probes of all objects, so their relative order shows. It outlives a test,
    // hence the need to empty it with TakeHeard.
    static inline std::string _heard;
};
}
