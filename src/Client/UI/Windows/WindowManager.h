#pragma once

#include "Client/UI/Windows/IWindowManager.h"
#include "Client/UI/Windows/WindowLayerManager.h"

namespace Game
{
/// Layers the windows that the pool hands out, or holds them back until the player is where they belong.
/// It also gives the back key to the uppermost window that has a close button, and keys and pad to the windows
/// alone while a modal or full-screen one is open.
class WindowManager final : public Object, public IWindowManager
{
public:
    explicit WindowManager(WindowPool& windowPool);
    ~WindowManager() override;

    void PrewarmWindows() { _windowPool->PrewarmWindows(); }
    /// Disposes all windows, the waiting ones too, and then the pool. Call it before the pool's scene is unloaded.
    void Dispose();

    const ReadOnlyProperty<Ref<Window>>& TopModalWindow() const override { return _layerManager.TopModalWindow(); }
    const ReadOnlyProperty<Ref<Window>>& TopFullScreenWindow() const override
    {
        return _layerManager.TopFullScreenWindow();
    }
    const ReadOnlyProperty<Ref<Window>>& TopWindow() const override { return _layerManager.TopWindow(); }
    const ReadOnlyProperty<bool>& IsAnyWindowOpened() const override { return _layerManager.IsAnyWindowOpened(); }
    void CloseAllWindowsImmediately() override { _layerManager.RemoveAllWindows(); }
    void LeaveWindows() override { _layerManager.LeaveWindows(); }
    using IWindowManager::IsWindowOpened;
    bool IsWindowOpened(std::string_view windowName) const override;
    Disposable SubscribeToUserActiveState(const Observable<UserActiveState>& userActiveState) override;
    Ref<WindowPool> Pool() const override { return _windowPool; }

private:
    bool BelongsHere(const Window& window) const;
    void OnWindowSpawned(Window& window);
    void OnWindowDespawned(Window& window);
    void OnUserActiveStateChanged(UserActiveState state);
    void LayerWaitingWindows();
    void PressBackKey();
    void UpdateMenuInput();

    Ref<WindowPool> _windowPool;
    WindowLayerManager _layerManager;
    /// Common while the player's place is not known.
    WindowTypes _activeWindowType = WindowTypes::CommonWindow;
    /// In the order in which they were shown.
    std::vector<Ref<Window>> _waitingWindows;
    DisposableSlot _menuInput;
    DisposableGroup _disposables;
};
}
