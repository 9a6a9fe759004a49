#pragma once

#include "Runtime/ICustomDisposable.h"

#include <utility>

namespace Engine
{
class SceneObject;
}

namespace Game::DisposeUtils
{
/// Logs an error if someone still waits for `disposable` to be disposed. Silent while the loop is reset, where
/// everything ends as it stands.
void EnsureIsDisposed(const ICustomDisposable& disposable, const SceneObject& sceneObject);

/// Empties the field, then runs what it held.
void InvokeAndSetNull(std::function<void()>& callback);

/// Disposes what a pointer, `Ref` or optional holds, then empties it.
template <class Holder>
void DisposeAndSetNull(Holder& disposable)
{
    if (disposable)
        disposable->Dispose();
    disposable = {};
}
}
