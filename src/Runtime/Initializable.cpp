#include "Runtime/Initializable.h"

namespace Game
{
Disposable InitializableBase::RunInit()
{
    const Disposable handle = AsDisposable();
    _isInitialized = true;
    Init();
    return handle;
}

void InitializableBase::Dispose()
{
    const ObjectId self = GetObjectId();
    Disposables().Clear();
    if (!IsAlive(self)) // a member held the last pointer to this object
        return;
    ResetParams();
    _isInitialized = false;
    RunDisposeCallback();
}
}
