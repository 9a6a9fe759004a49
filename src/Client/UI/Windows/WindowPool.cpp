/*
 * Keeps the closed windows in one stack per window name. A request takes the last one from its
 * stack or, if that is empty, instantiates the template. When a showing ends, OnWindowDispose puts
 * the window back under its own name. Windows that are open are in no stack, so Dispose and
 * IdleCount do not reach them.
 */
#include "Client/UI/Windows/WindowPool.h"

#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Scene/Layers.h"

namespace Game
{
DESCRIBE(WindowAssetReference, FIELD(WindowType), FIELD(Address));
DESCRIBE(WindowAssetReferenceData, FIELD(UsePrewarm), FIELD(WindowAssetReference));
DESCRIBE_TYPE(WindowPool, Component, FIELD(_windowTemplates));

namespace
{
constexpr const char* UsualFolder = "templates/windows/";
}

void WindowPool::OnCreated()
{
    // Creates the three containers up front and in this order; ContainerOf would otherwise make
    // each at its first use.
    for (const WindowTypes type : {WindowTypes::CommonWindow, WindowTypes::GarageWindow, WindowTypes::CityWindow})
        ContainerOf(type);
}

SceneObject& WindowPool::ContainerOf(WindowTypes type)
{
    Ref<SceneObject>& container = _windowContainersByType[type];
    if (!container)
    {
        container = &SceneObject::Create(EnumText(type) + "sContainer", &GetSceneObject());
        container->SetLayer(Layers::Named("UI"));
    }
    return *container;
}

WindowLease<> WindowPool::GetOrCreateWindow(std::string_view windowName)
{
    Stack& stack = StackOf(windowName);
    if (stack.empty())
        stack.push_back(&Create(ReferenceTo(windowName)));
    const Ref<Window> window = stack.back();
    // The window leaves the stack before anyone hears of it, so a subscriber that asks for the
    // same name gets another one.
    stack.pop_back();

    window->BeginShowing([this, window = window.Get()] { OnWindowDispose(*window); });
    const WindowLease<> lease(window);
    _onWindowSpawned.Execute(window);
    return lease;
}

void WindowPool::OnWindowDispose(Window& window)
{
    // Subscribers are told while the window is still active and not yet in its stack, so a request
    // made from there cannot hand it out again.
    _onWindowDespawned.Execute(&window);
    window.GetSceneObject().SetActive(false);
    StackOf(window.WindowName()).push_back(&window);
}

void WindowPool::PrewarmWindows()
{
    for (const WindowAssetReferenceData& entry : _windowTemplates)
        if (entry.UsePrewarm)
            StackOf(entry.WindowAssetReference.WindowType).push_back(&Create(entry.WindowAssetReference));
}

void WindowPool::Dispose()
{
    // The map is emptied before the loop, so nothing that destroying a window sets off can change
    // the map being walked.
    for (const auto& [name, stack] : std::exchange(_pools, {}))
        for (const Ref<Window>& window : stack)
            if (window)
                window->GetSceneObject().Destroy();
    _loads.Clear();
}

int WindowPool::IdleCount() const
{
    size_t count = 0;
    for (const auto& [name, stack] : _pools)
        count += stack.size();
    return static_cast<int>(count);
}

WindowPool::Stack& WindowPool::StackOf(std::string_view windowName)
{
    const auto found = _pools.find(windowName);
    // A std::string is built only for a new name. References to map values survive later
    // insertions, which GetOrCreateWindow relies on while it creates a window.
    return found != _pools.end() ? found->second : _pools[std::string(windowName)];
}

WindowAssetReference WindowPool::ReferenceTo(std::string_view windowName) const
{
    for (const WindowAssetReferenceData& entry : _windowTemplates)
        if (entry.WindowAssetReference.WindowType == windowName)
            return entry.WindowAssetReference;
    // An unlisted name gets an empty address, which Create turns into the usual one: "MapWindow"
    // gives "templates/windows/MapWindow".
    return {.WindowType = std::string(windowName)};
}

Window& WindowPool::Create(const WindowAssetReference& reference)
{
    const std::string address = reference.Address.empty() ? UsualFolder + reference.WindowType : reference.Address;
    if (!Catalogue::Contains(address))
        throw AssetError("Can't find prefab for window '" + reference.WindowType + "'");

    const std::shared_ptr<AssetLoad> load = Catalogue::Load(address);
    load->Wait();
    const Ref<Window> original = load->Get<Window>();
    // A closed window is filed under its own name, so a template with a different one would go
    // back to a stack that this request never looks in.
    if (!original || original->WindowName() != reference.WindowType)
        throw AssetError(Format("The template {0} gave no window '{1}'", address, reference.WindowType));
    _loads.Add(Disposable(load));
    return Instantiate(*original, {.Parent = &ContainerOf(original->WindowType()), .IsActive = false});
}
}
