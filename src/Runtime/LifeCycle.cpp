#include "Runtime/LifeCycle.h"

#include "Runtime/DisposeUtils.h"

namespace Game
{
LifeCycle::LifeCycle() = default;

LifeCycle::~LifeCycle()
{
    _isBeingDeleted = true;
    _disposables.Clear();
}

void LifeCycle::AtDispose(std::function<void()> cleanUp)
{
    _disposables.Add(Disposable::FromAction([this, cleanUp = std::move(cleanUp)] {
        if (!_isBeingDeleted)
            cleanUp();
    }));
}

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
