/*
 * Starts a background load for each address and puts a copy of each template that arrives under
 * the configured parent. Decoration loads share a counter that decides when the view is loaded,
 * while sounds pass an empty callback.
 */
#include "Client/Environment/EnvironmentView.h"

#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_TYPE(EnvironmentView, Component, FIELD(_environmentAddresses), FIELD(_audioAddresses),
              FIELD(_objectsTransform), FIELD(_audioTransform));
DESCRIBE_TYPE(SelfCleanup, Component);

void EnvironmentView::Init()
{
    _endedCount = 0;
    _isLoaded = _environmentAddresses.empty();
    // `Place` calls this for failures too, so a missing template cannot hold up loading: of three
    // addresses, the third to end fires `_loaded`.
    const auto count = [this] {
        _isLoaded = ++_endedCount == _environmentAddresses.size();
        if (_isLoaded)
            _loaded.Execute();
    };
    for (const std::string& address : _environmentAddresses)
        Place(address, _objectsTransform, count);
    for (const std::string& address : _audioAddresses)
        Place(address, _audioTransform, [] {});
}

void EnvironmentView::Place(const std::string& address, Ref<Transform> parent, std::function<void()> onEnded)
{
    const auto end = [=, this](AssetLoad& load) {
        if (const Ref<SceneObject> original = load.Get<SceneObject>())
        {
            const Transform& placed = original->GetTransform();
            SceneObject& holder = parent ? parent->GetSceneObject() : GetSceneObject();
            // The copy holds a load of its own, as the one given to this callback is only
            // borrowed.
            Instantiate(*original, {&holder, placed.Position(), placed.Rotation()})
                .AddComponent<SelfCleanup>(Catalogue::Load(address));
        }
        else if (load.GetStatus() != AssetLoad::Status::Failed) // a failure has been logged
            Log::Error("Expected a template at assets/" + address, this);
        onEnded();
    };
    // Kept with the view's disposables because the callback uses `this`.
    Disposable(Catalogue::LoadInBackground(address, end)).AddTo(Disposables());
}
}
