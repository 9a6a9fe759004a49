#pragma once

#include "Engine/Base/Disposable.h"
#include "Runtime/ICustomDisposable.h"

#include <optional>

namespace Game
{
/// What initialisable components and plain objects share: the group of one use, and the callback that ends it.
class LifeCycle : public ICustomDisposable
{
public:
    /// Subscriptions, children, loads and tasks of the present use; `Dispose` ends them in the order of addition.
    DisposableGroup& Disposables() { return _disposables; }

    /// A handle that disposes this object; `Init` returns the same. It lapses once the dispose callback has run, so
    /// that an earlier owner cannot reach a pooled object that was handed out again.
    Disposable AsDisposable();

    const std::function<void()>& OnDispose() const final { return _onDispose; }
    void SetOnDispose(std::function<void()> callback) final { _onDispose = std::move(callback); }

protected:
    LifeCycle();
    ~LifeCycle();

    /// The set-up of a use: reads `InputParams()` and fills `Disposables()`.
    virtual void Init() {}
    /// Runs `cleanUp` when the present use ends, in its turn among `Disposables()`: `AtDispose([this] { _rows.Clear();
    /// })`. It does not run for an object that is deleted in use, whose members have ended by themselves.
    void AtDispose(std::function<void()> cleanUp);
    /// Sets the record back to its default.
    virtual void ResetParams() = 0;
    void RunDisposeCallback();
    /// Lets the handles given out so far lapse.
    void EndUse() { _use.reset(); }

private:
    /// What handles refer to instead of the object itself.
    struct Use final : Object
    {
        explicit Use(ICustomDisposable& used) : Used(used) {}
        void Dispose() { Used.Dispose(); }

        ICustomDisposable& Used;
    };

    bool _isBeingDeleted = false;
    DisposableGroup _disposables;
    std::function<void()> _onDispose;
    std::optional<Use> _use;
};

/// The thin typed shell over the compiled bases: it holds the record that `Init` was given.
template <class Base, class Record>
class WithParams : public Base
{
public:
    using Params = Record;

    /// May be called again, also without a `Dispose` in between. Returns `AsDisposable()`.
    Disposable Init(Record inputParams) { return InitWith(static_cast<Record&&>(inputParams)); }

protected:
    using Base::Init;

    /// The default record while the object is not initialised.
    const Record& InputParams() const { return _inputParams; }

    Disposable InitWith(Record&& inputParams)
    {
        _inputParams = static_cast<Record&&>(inputParams);
        return this->RunInit();
    }

private:
    void ResetParams() final { _inputParams = Record(); }

    Record _inputParams{};
};
}

/// In the body of every class with a life cycle: brings back `Init(record)`, which the class's own hook `Init()` would
/// hide. What follows it is public.
#define INITIALIZABLE(Type, Record)                                                                                    \
public:                                                                                                                \
    using Params = Record;                                                                                             \
    ::Engine::Disposable Init(Params inputParams)                                                                      \
    {                                                                                                                  \
        return this->InitWith(static_cast<Params&&>(inputParams));                                                     \
    }                                                                                                                  \
    Type& AddTo(::Engine::DisposableGroup& group)                                                                      \
    {                                                                                                                  \
        group.Add(this->AsDisposable());                                                                               \
        return *this;                                                                                                  \
    }
