#pragma once

#include "Engine/Reactive/Unit.h"
#include "Runtime/LifeCycle.h"

namespace Game
{
class InitializableBase : public Object, public LifeCycle
{
public:
    /// Already true while the hook `Init()` runs.
    bool IsInitialized() const { return _isInitialized; }

    /// Ends `Disposables()`, resets the record and runs the dispose callback. An override calls this last.
    void Dispose() override;

protected:
    Disposable RunInit();

private:
    bool _isInitialized = false;
};

/// A plain object with the life cycle of `InitializableComponent`; its class says `INITIALIZABLE(Name, NameParams)`.
template <class Record = Unit>
using Initializable = WithParams<InitializableBase, Record>;
}
