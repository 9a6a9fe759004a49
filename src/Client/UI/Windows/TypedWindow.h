#pragma once

#include "Client/UI/Windows/IWindowManager.h"

namespace Game
{
/// Base of every concrete window. `Record` is what a showing is given; every field of it has a default.
template <class Concrete, class Record = Unit>
class TypedWindow : public Window
{
public:
    using Params = Record;

    /// The only way to open the window; `IWindowManager::GetFactory` gives one.
    class Factory
    {
    public:
        void SetWindowPool(Ref<WindowPool> pool) { _windowPool = pool; }

        /// On return `Init` has run. Throws if the window has no template.
        WindowLease<Concrete> Show(Record inputParams = {}) const
        {
            const WindowLease<> spawned = _windowPool->GetOrCreateWindow(Concrete::Desc.Name);
            const WindowLease<Concrete> lease(static_cast<Concrete*>(spawned.Get().Get()));
            if (const Ref<TypedWindow> window = lease.Get())
            {
                window->_inputParams = std::move(inputParams);
                window->ShowInternal();
            }
            return lease;
        }

    private:
        Ref<WindowPool> _windowPool;
    };

protected:
    /// The default record between showings.
    const Record& InputParams() const { return _inputParams; }

private:
    void ResetParams() final { _inputParams = Record(); }

    Record _inputParams{};
};
}
