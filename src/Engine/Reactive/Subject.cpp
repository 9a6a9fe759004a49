/*
 * Forwards each call to a subscriber list that it shares with the receiving stream, so that the
 * list can outlive the sender.
 */
#include "Engine/Reactive/Subject.h"

#include "Engine/Reactive/Subscribers.h"

namespace Engine::Untyped
{
Subject::Subject(Stream& stream) : _subscribers(std::make_shared<Subscribers>())
{
    stream = Stream(_subscribers);
}

Subject::Subject(Stream& stream, const void* current, Copier copy) : Subject(stream)
{
    _subscribers->Replay(current, copy);
}

Subject::~Subject()
{
    _subscribers->Abandon(_subscribers);
}

void Subject::Publish(const void* value)
{
    _subscribers->Publish(value);
}

bool Subject::FinishDelivery()
{
    Subscribers& subscribers = *_subscribers; // a running delivery keeps them alive
    subscribers.FinishDelivery();
    return !subscribers.IsAbandoned();
}

void Subject::Complete()
{
    // This copy holds the list if a handler destroys the subject here. Publish needs none, because
    // Abandon then has the list hold itself.
    std::shared_ptr(_subscribers)->Complete();
}

bool Subject::IsCompleted() const
{
    return _subscribers->IsCompleted();
}

int Subject::SubscriberCount() const
{
    return _subscribers->Count();
}
}
