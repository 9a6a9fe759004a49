#pragma once

#include "Client/UI/Windows/CityLoadingSources.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class AssetLoad;
}

namespace Game
{
/// Loads the decoration and the ambient sounds that a world keeps out of its scene file, and puts copies of them below
/// itself. One that cannot be loaded is logged, and the world goes on without it.
class EnvironmentView final : public InitializableComponent<>, public IEnvironmentLoading
{
    GAME_COMPONENT(EnvironmentView, Unit)

    /// Sounds do not count. With no decoration it is true from `Init` on, and `Loaded` never fires.
    bool IsLoaded() const override { return _isLoaded; }
    Observable<> Loaded() const override { return _loaded; }

private:
    void Init() override;
    void Place(const std::string& address, Ref<Transform> parent, std::function<void()> onEnded);

    /// Addresses of the templates to copy.
    std::vector<std::string> _environmentAddresses;
    std::vector<std::string> _audioAddresses;
    /// The parents of the copies; its own object if none.
    Ref<Transform> _objectsTransform;
    Ref<Transform> _audioTransform;

    size_t _endedCount = 0;
    bool _isLoaded = false;
    ReactiveCommand<> _loaded;
};

/// Keeps the template of its object loaded for as long as the object lives.
class SelfCleanup final : public Component
{
    OBJECT_TYPE(SelfCleanup)

    explicit SelfCleanup(std::shared_ptr<AssetLoad> load = nullptr) : _load(std::move(load)) {}

private:
    std::shared_ptr<AssetLoad> _load;
};
}
