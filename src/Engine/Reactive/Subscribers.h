#pragma once

#include "Engine/Reactive/Sink.h"

namespace Engine::Untyped
{
/// The subscribers of one property or command.
/// The list outlives its `Subject` while a delivery runs or a stream refers to it.
class Subscribers final : public Source
{
public:
    void Connect(const SinkPtr& sink) override;
    void Remove(Sink& sink);
    int Count() const { return static_cast<int>(_sinks.size() - _gaps); }

    /// New subscribers first get a copy of `*current`.
    void Replay(const void* current, Copier copy);
    void Publish(const void* value);
    /// Brings the running delivery to the subscribers it has not reached yet.
    void FinishDelivery();

    void Complete();
    bool IsCompleted() const { return _isCompleted; }

    /// The subject is gone: drops the subscribers without a word. `self` is kept until the running delivery ends.
    void Abandon(std::shared_ptr<Subscribers> self);
    bool IsAbandoned() const { return _isAbandoned; }

private:
    struct Delivery
    {
        const void* Value;
        size_t Next;
        size_t End;
    };

    void Run(Delivery& delivery);
    void Tidy();

    std::vector<SinkPtr> _sinks; ///< in the order of subscription; null or disposed where one has left
    size_t _gaps = 0;
    Delivery* _delivery = nullptr; ///< the innermost one that runs
    bool _needsTidying = false;
    bool _isCompleted = false;
    bool _isAbandoned = false;
    const void* _current = nullptr;
    Copier _copy = nullptr;
    std::shared_ptr<Subscribers> _self;
};
}
