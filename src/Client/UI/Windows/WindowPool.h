#pragma once

#include "Client/UI/Windows/WindowLease.h"

#include <map>

namespace Game
{
struct WindowAssetReference
{
    RECORD(WindowAssetReference)

    /// The window's name.
    std::string WindowType;
    /// The address of its template; empty for the usual one.
    std::string Address;
};

struct WindowAssetReferenceData
{
    RECORD(WindowAssetReferenceData)

    /// Whether one is made during start-up.
    bool UsePrewarm = false;
    Game::WindowAssetReference WindowAssetReference;
};

/// Makes windows from their templates and keeps the closed ones for their next showing. A window's template is
/// "templates/windows/" + its name, so the list needs only those that are prewarmed or lie elsewhere.
class WindowPool final : public Component
{
    OBJECT_TYPE(WindowPool)

    /// The lease has ended if a subscriber closed the window at once. Throws if there is no template.
    WindowLease<> GetOrCreateWindow(std::string_view windowName);
    void PrewarmWindows();
    /// Destroys the closed windows.
    void Dispose();

    const std::vector<WindowAssetReferenceData>& Templates() const { return _windowTemplates; }
    /// Fires before the window has its record.
    Observable<Ref<Window>> OnWindowSpawned() const { return _onWindowSpawned; }
    Observable<Ref<Window>> OnWindowDespawned() const { return _onWindowDespawned; }
    /// The parent of all windows of that type.
    SceneObject& ContainerOf(WindowTypes type);
    /// How many closed windows are kept.
    int IdleCount() const;

private:
    using Stack = std::vector<Ref<Window>>;

    void OnCreated() override;

    Stack& StackOf(std::string_view windowName);
    WindowAssetReference ReferenceTo(std::string_view windowName) const;
    Window& Create(const WindowAssetReference& reference);
    void OnWindowDispose(Window& window);

    std::vector<WindowAssetReferenceData> _windowTemplates;

    ReactiveCommand<Ref<Window>> _onWindowSpawned;
    ReactiveCommand<Ref<Window>> _onWindowDespawned;
    std::map<std::string, Stack, std::less<>> _pools;
    std::map<WindowTypes, Ref<SceneObject>> _windowContainersByType;
    /// Keeps the templates loaded.
    DisposableGroup _loads;
};
}
