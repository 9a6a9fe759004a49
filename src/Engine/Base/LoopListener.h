#pragma once

#include "Engine/Base/Loop.h"

namespace Engine
{
/// Calls a function each time a phase runs, until its handle is disposed. `Loop::Subscribe` is the short way to one;
/// this is for those that a frame calls by the hundred. They mostly wait for the memory, so all that a call needs lies
/// in one piece.
template <class Function>
class LoopListener final : public Disposable::Target
{
public:
    explicit LoopListener(Function function) : _function(std::move(function)) {}

    [[nodiscard]] static Disposable Start(Phase phase, Function function)
    {
        const auto listener = std::make_shared<LoopListener>(std::move(function));
        listener->_self = listener;
        listener->_hook.Attach(phase, Call, listener.get());
        return Disposable(listener);
    }

    void Dispose() override
    {
        _hook.Detach();
        _self.reset();
    }
    bool IsDisposed() const override { return !_self; }

private:
    static void Call(void* context)
    {
        const auto pinned = static_cast<LoopListener*>(context)->_self;
        pinned->_function();
    }

    LoopHook _hook;
    std::shared_ptr<LoopListener> _self;
    Function _function;
};
}
