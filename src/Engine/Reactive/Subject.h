#pragma once

#include "Engine/Reactive/Stream.h"

namespace Engine::Untyped
{
class Subscribers;

/// The sending end of a property or command. A handler may destroy it during any of its calls.
class Subject
{
public:
    /// Makes `stream` the receiving end.
    explicit Subject(Stream& stream);
    /// Makes `stream` the receiving end, whose new subscribers first get what `current` points to.
    Subject(Stream& stream, const void* current, Copier copy);
    Subject(const Subject&) = delete;
    Subject& operator=(const Subject&) = delete;
    ~Subject();

    void Publish(const void* value);
    /// Called from inside a handler, it first serves the subscribers that still wait for the value being delivered.
    /// False if that destroyed the subject.
    [[nodiscard]] bool FinishDelivery();
    void Complete();
    bool IsCompleted() const;
    int SubscriberCount() const;

private:
    std::shared_ptr<Subscribers> _subscribers;
};
}
