/*
 * Loads, finds and unloads scenes, leaving the work on the tree itself to SceneTree. Both ways of
 * loading first read a file into detached parts, which FromParts then puts into a new scene; that
 * scene stays inactive until Activate. Default chooses where objects without a parent go.
 */
#include "Engine/Scene/Scene.h"

#include "Engine/Scene/AssetFile.h"
#include "Engine/Scene/SceneTree.h"
#include "Engine/Tasks/Waits.h"

namespace Engine
{
namespace
{
Ref<Scene> chosenDefault;
Ref<Scene> lasting;
}

Scene& Scene::LoadNow(const std::string& address)
{
    AssetParts parts;
    // Reading finishes before the scene is made, so an exception here leaves the loaded scenes as
    // they were.
    AssetFile::ReadScene("scenes/" + address, parts);
    return FromParts(address, parts);
}

Scene& Scene::FromParts(const std::string& address, AssetParts& parts)
{
    Scene& scene = SceneTree::NewScene(address);
    // The scene takes over the assets from its file, so they are not lost with `parts`.
    scene._inlineAssets = std::move(parts.Assets);
    for (SceneTree::Detached& root : parts.Roots)
        SceneTree::InsertRoot(std::move(root), scene);
    return scene;
}

Task<Ref<Scene>> Scene::Load(std::string address)
{
    // Shared with the lambda, which holds its own pointer and its own copy of the address while
    // the worker parses.
    const auto parsed = std::make_shared<AssetFile::Documents>();
    const Task<> parsing = RunInBackground([=] { *parsed = AssetFile::Parse("scenes/" + address); });
    co_await parsing;
    AssetParts parts;
    AssetFile::ReadScene("scenes/" + address, parts, std::move(*parsed));
    co_return &FromParts(address, parts);
}

Scene& Scene::Create(std::string address)
{
    Scene& scene = SceneTree::NewScene(std::move(address));
    // Activated while still empty, so objects added later become active as they are inserted.
    scene.Activate();
    return scene;
}

std::vector<Ref<Scene>> Scene::Loaded()
{
    std::vector<Ref<Scene>> loaded;
    for (const auto& scene : SceneTree::Scenes())
        loaded.emplace_back(scene.get());
    return loaded;
}

Scene* Scene::Find(std::string_view address)
{
    // With equal addresses, the scene loaded first is found.
    for (const auto& scene : SceneTree::Scenes())
        if (scene->_address == address)
            return scene.get();
    return nullptr;
}

Scene& Scene::Default()
{
    // A scene that is unloading is passed over, since a new object in it would be destroyed with
    // it.
    if (chosenDefault && !chosenDefault->_isUnloading)
        return *chosenDefault;
    // Made on first need, so a run that always has a chosen scene never gets this one.
    if (!lasting)
        lasting = &Create("Lasting");
    return *lasting;
}

void Scene::SetDefault(Scene& scene)
{
    chosenDefault = &scene;
}

Component* Scene::FindAnywhere(const SceneObject::Matcher& matches, Inactive inactive)
{
    for (const auto& scene : SceneTree::Scenes())
        for (const SceneObject* root : scene->_roots)
            if (root->IsActiveInScene() || inactive == Inactive::Include)
                if (Component* found = root->FindBelow(matches, inactive))
                    return found;
    return nullptr;
}

void Scene::AnnouncePaused()
{
    SceneTree::Announce(&Component::OnApplicationPaused);
}

void Scene::AnnounceResumed()
{
    SceneTree::Announce(&Component::OnApplicationResumed);
}

void Scene::AnnounceQuitting()
{
    SceneTree::Announce(&Component::OnApplicationQuitting);
}

void Scene::Activate()
{
    SceneTree::Activate(*this);
}

void Scene::Unload()
{
    SceneTree::Destroy(*this);
}
}
