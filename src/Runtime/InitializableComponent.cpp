#include "Runtime/InitializableComponent.h"

#include "Runtime/DisposeUtils.h"

namespace Game
{
InitializableComponentBase::InitializableComponentBase() = default;
InitializableComponentBase::~InitializableComponentBase() = default;

Disposable InitializableComponentBase::RunInit()
{
    const Disposable handle = AsDisposable();
    _isInUse = true;
    SetEnabled(true);
    Init();
    _isInitialized.SetValue(true);
    return handle;
}

void InitializableComponentBase::Dispose()
{
    Disposables().Clear();
    ResetParams();
    _isInUse = false;
    SetEnabled(false);
    _isInitialized.SetValue(false);
    RunDisposeCallback();
}

void InitializableComponentBase::OnCreated()
{
    if (!_isInUse)
        SetEnabled(false);
}

void InitializableComponentBase::OnDestroyed()
{
    DisposeUtils::EnsureIsDisposed(*this, GetSceneObject());
    SetOnDispose(nullptr);
    Disposables().Dispose(); // or they would go on running on a dead object
    EndUse();
}
}
