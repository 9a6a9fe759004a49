/*
 * Loads and unloads the client scene, the garage and one world, and initialises and disposes their
 * roots. LoadClient clears the old scenes, activates the client scene, starts the garage and only
 * then initialises the client root. A world takes two calls: StartWorldLoading unloads the old one
 * and begins reading, and FinishWorldLoading waits for the garage, the reading and the collision
 * trees before it activates the scene and initialises its root. _beingLoadedWorld holds the world
 * between the two calls, _currentWorld afterwards.
 */
#include "Client/Scenes/ScenesLoader.h"

#include "Client/GarageRoom/GarageRoom.h"
#include "Client/Loading/LoadingScreen.h"
#include "Engine/Base/Format.h"
#include "Engine/Physics/CollisionTrees.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
namespace
{
using ClientRoot = InitializableComponent<ClientInitializationSceneParams>;
using WorldRoot = InitializableComponent<WorldEntryPointParams>;

/// The share of the step `LoadingWorld` that is done with the world; the rest is the wait for the player's bike.
constexpr float ProgressOfBuiltWorld = 0.95f;

template <class Root>
Root& RootOf(const Scene& scene, std::string_view rootName)
{
    if (Root* root = scene.FindOnRoots<Root>())
        return *root;
    throw std::runtime_error(Format("Failed to find '{0}' on root objects in scene '{1}'", rootName, scene.Address()));
}

// Has the search trees built in the background while the scene is still inactive. Colliders on
// objects that are switched off are left out.
Task<> PrepareColliders(const Scene& scene)
{
    std::vector<Ref<MeshCollider>> colliders;
    for (const SceneObject* root : scene.Roots())
        root->FindBelow(SceneObject::CollectInto(colliders), Inactive::Skip);
    return Physics::PrepareInBackground(std::move(colliders));
}

void Activate(Scene& scene)
{
    Scene::SetDefault(scene);
    scene.Activate();
}

template <class Root>
void UnloadScene(const Ref<Scene>& scene)
{
    if (!scene)
        return;
    // A scene without this root is still unloaded, where RootOf would throw.
    if (Root* root = scene->FindOnRoots<Root>())
        root->Dispose();
    scene->Unload();
}
}

std::string ScenesLoader::CurrentWorldSceneName() const
{
    return _currentWorld ? _currentWorld->Address() : "";
}

void ScenesLoader::SetLoadingStep(LoadingStep step)
{
    _loadingScreen->SetCurrentStep(step);
}

Task<> ScenesLoader::LoadClient(ClientInitializationSceneParams clientParams)
{
    SetLoadingStep(LoadingStep::LoadingMetaScene);
    UnloadClient();
    _currentClient = co_await Scene::Load(ClientSceneAddress);
    Activate(*_currentClient);
    ClientRoot& root = RootOf<ClientRoot>(*_currentClient, "ClientInitializationScene");
    // Begun first, so that however fast the sequence is, its world finds a garage to wait for.
    _garageLoading = LoadGarage();
    root.Init(clientParams);
    co_await _garageLoading;
}

Task<> ScenesLoader::LoadGarage()
{
    _garageScene = co_await Scene::Load(GarageSceneAddress);
    Activate(*_garageScene);
    _garageWindow = &RootOf<GarageRoom>(*_garageScene, "GarageRoom");
}

void ScenesLoader::UnloadClient()
{
    UnloadWorld(false);
    // Cancelled before the garage goes, or a load under way could still bring one in afterwards.
    std::exchange(_garageLoading, {}).Cancel();
    UnloadScene<GarageRoom>(_garageScene);
    UnloadClientScene();
    Catalogue::ReleaseUnused();
}

void ScenesLoader::UnloadClientScene()
{
    if (!_currentClient)
        return;
    // The pool goes last, because what is destroyed with the scene still hands its copies back.
    const Ref<TemplatePool> pool = _currentClient->FindOnRoots<TemplatePool>();
    if (pool)
        pool->GetSceneObject().MoveToScene(*_loadingScreen->GetSceneObject().GetScene());
    UnloadScene<ClientRoot>(_currentClient);
    if (pool)
        pool->GetSceneObject().DestroyImmediate();
}

Task<> ScenesLoader::StartWorldLoading(std::string worldSceneAddress)
{
    UnloadWorld(true);
    _beingLoadedWorld = Scene::Load(std::move(worldSceneAddress));
    // Does not pass on a failure; the kept task does so when FinishWorldLoading awaits it.
    co_await WhenEnded(*_beingLoadedWorld);
}

Task<> ScenesLoader::FinishWorldLoading(WorldEntryPointParams worldParams, std::function<void()> worldLoaded)
{
    if (!_beingLoadedWorld)
        throw std::logic_error("FinishWorldLoading expected a world that StartWorldLoading has begun");
    SetLoadingStep(LoadingStep::LoadingWorld);
    co_await _garageLoading;
    _currentWorld = co_await *_beingLoadedWorld;
    _beingLoadedWorld.reset();
    // A reference of its own, as UnloadWorld may run during the wait below. It is then empty, even
    // if _currentWorld already holds another world.
    const Ref<Scene> world = _currentWorld;
    const Task<> trees = PrepareColliders(*world);
    co_await trees;
    if (!world)
        co_return;
    Activate(*_currentWorld);
    if (worldLoaded)
        worldLoaded();

    worldParams.GarageRoom = _garageWindow;
    RootOf<WorldRoot>(*_currentWorld, "WorldEntryPoint").Init(worldParams);
    _loadingScreen->SetStepProgress(ProgressOfBuiltWorld);
}

void ScenesLoader::UnloadWorld(bool unloadResources)
{
    if (const auto loading = std::exchange(_beingLoadedWorld, std::nullopt))
    {
        loading->Cancel();
        // A load that ended before FinishWorldLoading took it over has a scene that _currentWorld
        // does not know, so it has to be unloaded here.
        if (loading->IsSucceeded())
            UnloadScene<WorldRoot>(loading->Result());
    }
    if (!_currentWorld)
        return;
    UnloadScene<WorldRoot>(_currentWorld);
    // UnloadClient passes false because it releases once itself, after the garage and the client
    // scene have gone too.
    if (unloadResources)
        Catalogue::ReleaseUnused();
}
}
