#include "Runtime/LifeCycle.h"

#include "Runtime/DisposeUtils.h"

namespace Game
{
LifeCycle::LifeCycle() = default;
LifeCycle::~LifeCycle() = default;

Disposable LifeCycle::AsDisposable()
{
    if (!_use)
        _use.emplace(*this);
    return Disposable::Of(&*_use);
}

void LifeCycle::RunDisposeCallback()
{
    if (_onDispose)
        EndUse();
    DisposeUtils::InvokeAndSetNull(_onDispose);
}
}
