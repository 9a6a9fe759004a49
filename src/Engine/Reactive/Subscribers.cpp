/*
 * Delivers values to sinks by index rather than by iterator, so that handlers may subscribe,
 * leave, publish again or drop the subject in the middle of a delivery. A sink that leaves then
 * keeps its slot, and Tidy closes the gaps once the outermost delivery has ended.
 */
#include "Engine/Reactive/Subscribers.h"

namespace Engine::Untyped
{
void Subscribers::Connect(const SinkPtr& sink)
{
    if (_isCompleted)
        return sink->Complete();
    if (_isAbandoned)
        return sink->Dispose();
    sink->_list = this;
    sink->_placeInList = _sinks.size();
    _sinks.push_back(sink);
    // The handler gets a copy, so a change of the current value while it runs leaves its argument
    // intact.
    if (_current)
        sink->Next(_copy(_current).get());
}

void Subscribers::Remove(Sink& sink)
{
    sink._list = nullptr;
    ++_gaps;
    if (_delivery)
    {
        _needsTidying = true;
        return;
    }
    _sinks[sink._placeInList].reset(); // whoever disposes a sink holds it
    if (_gaps * 2 > _sinks.size())
        Tidy();
}

void Subscribers::Replay(const void* current, Copier copy)
{
    _current = current;
    _copy = copy;
}

void Subscribers::Publish(const void* value)
{
    Delivery delivery{value, 0, _sinks.size()};
    Delivery* const outer = std::exchange(_delivery, &delivery);
    Run(delivery);
    _delivery = outer;
    // Tidying moves sinks, which would upset the indexes of an outer delivery. It may also free
    // this list, so it comes last.
    if (_needsTidying && !outer)
        Tidy();
}

void Subscribers::FinishDelivery()
{
    // Advances the running delivery's own position: if the first of three sinks calls this, the
    // other two are served here, and the outer loop then finds Next equal to End at 3.
    if (_delivery)
        Run(*_delivery);
}

void Subscribers::Run(Delivery& delivery)
{
    while (delivery.Next < delivery.End)
    {
        if (Sink* sink = _sinks[delivery.Next++].get())
            sink->Next(delivery.Value);
    }
}

void Subscribers::Complete()
{
    _isCompleted = true;
    for (const SinkPtr& sink : std::vector(_sinks))
    {
        if (sink)
            sink->Complete();
    }
}

void Subscribers::Abandon(std::shared_ptr<Subscribers> self)
{
    _isAbandoned = true;
    for (const SinkPtr& sink : std::vector(_sinks))
    {
        if (sink)
            sink->Dispose();
    }
    if (_delivery)
    {
        _self = std::move(self);
        _needsTidying = true;
    }
}

void Subscribers::Tidy()
{
    // What ends here may run any code, so it ends last, when the list is whole again.
    const std::shared_ptr<Subscribers> self = std::move(_self);
    std::vector<SinkPtr> left;

    size_t kept = 0;
    for (SinkPtr& sink : _sinks)
    {
        if (sink && sink->_list)
        {
            sink->_placeInList = kept;
            _sinks[kept++].swap(sink);
        }
        else if (sink)
        {
            left.push_back(std::move(sink));
        }
    }
    _sinks.resize(kept);
    _gaps = 0;
    _needsTidying = false;
}
}
