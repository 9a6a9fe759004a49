#pragma once

#include "Engine/Scene/Catalogue.h"
#include "Runtime/Game.h"

namespace Game::AssetLoadExtensions
{
/// Loads an asset and calls `onSuccess(Ref<T>)` if it arrives. The asset stays loaded until the handle is disposed or
/// dropped, which also ends a load that is still running: `Subscribe<Sprite>(address, ...).AddTo(Disposables())`.
template <class T, class F>
[[nodiscard]] Disposable Subscribe(const std::string& address, F onSuccess)
{
    return Disposable(Catalogue::Load(address, [onSuccess = std::move(onSuccess)](AssetLoad& load) mutable {
        if (const Ref<T> asset = load.Get<T>())
            onSuccess(asset);
    }));
}
}
