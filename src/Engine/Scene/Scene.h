#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tasks/Task.h"

namespace Engine
{
struct AssetParts;

/// Root objects that are loaded, activated and unloaded together.
class Scene final : public Object
{
public:
    /// Reads "scenes/<address>.json" and adds the scene beside the loaded ones, not yet activated.
    /// Throws `AssetError`, and then nothing has changed.
    static Scene& LoadNow(const std::string& address);
    /// Reads and adds a scene like `LoadNow`, after a worker has read and parsed its file and its templates.
    static Task<Ref<Scene>> Load(std::string address);
    /// An empty scene that is already activated.
    static Scene& Create(std::string address);

    /// In the order they were loaded.
    static std::vector<Ref<Scene>> Loaded();
    static Scene* Find(std::string_view address);
    /// The scene that takes objects made without a parent: the one set, or else one that lasts for the whole run.
    static Scene& Default();
    static void SetDefault(Scene& scene);

    /// Searches all loaded scenes.
    template <class T>
    static T* FindAnywhere(Inactive inactive = Inactive::Skip)
    {
        return dynamic_cast<T*>(FindAnywhere(SceneObject::Is<T>, inactive));
    }
    template <class T>
    static std::vector<Ref<T>> FindAllAnywhere(Inactive inactive = Inactive::Skip)
    {
        std::vector<Ref<T>> found;
        FindAnywhere(SceneObject::CollectInto(found), inactive);
        return found;
    }
    static Component* FindAnywhere(const SceneObject::Matcher& matches, Inactive inactive);

    // Whoever runs the loop tells the components of all scenes.
    static void AnnouncePaused();
    static void AnnounceResumed();
    static void AnnounceQuitting();

    const std::string& Address() const { return _address; }
    std::span<SceneObject* const> Roots() const { return _roots.Items(); }

    template <class T>
    T* FindOnRoots() const
    {
        for (const SceneObject* root : _roots)
            if (T* found = root->Find<T>())
                return found;
        return nullptr;
    }

    /// Calls `OnCreated` and `OnEnabled` on all components, and then `OnStarted`, inside the call.
    void Activate();
    /// Destroys all objects at once, and the scene with them.
    void Unload();

private:
    friend class AssetStore;
    friend class SceneObject;
    friend class SceneTree;

    explicit Scene(std::string address) : _address(std::move(address)) {}
    static Scene& FromParts(const std::string& address, AssetParts& parts);

    std::string _address;
    SiblingList _roots; ///< owned
    /// Assets that are written out inside the scene's file.
    std::vector<std::unique_ptr<Object>> _inlineAssets;
    bool _isActivated = false;
    bool _isUnloading = false;
};
}
