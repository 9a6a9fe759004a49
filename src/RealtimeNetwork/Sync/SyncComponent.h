#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "RealtimeNetwork/Protocol/NetworkBinaryReader.h"
#include "RealtimeNetwork/Protocol/NetworkBinaryWriter.h"
#include "RealtimeNetwork/Protocol/Payloads.h"
#include "RealtimeNetwork/Tree/NetworkContainerComponent.h"

namespace Game
{
/// A leaf of the tree, whose messages are one `Payload`. It sends on the local player's objects and receives on all
/// others; a message counts only once all of it was read.
template <class Payload>
class SyncComponent : public NetworkContainerComponent
{
public:
    /// Fires after a received message was applied.
    Observable<> Changed() const { return _changed; }

protected:
    void Init() override
    {
        NetworkContainerComponent::Init();
        AtDispose([this] {
            Reset();
            _state = {};
        });
    }

    /// Stores and sends.
    void Publish(Payload state)
    {
        _state = std::move(state);
        Send();
    }

    /// May refuse the message by throwing `Realtime::MessageError`.
    virtual void Apply(Payload received) { _state = std::move(received); }
    /// Before it goes back to the pool: undoes what messages have set besides `_state`.
    virtual void Reset() {}

    void Write(NetworkBinaryWriter& writer) override { writer.Write(_state); }

    /// What was published or applied last.
    Payload _state;

private:
    int BufferSize() const final { return Payload::BufferSize; }

    void Read(NetworkBinaryReader& reader) final
    {
        Apply(reader.Read<Payload>());
        _changed.Execute();
    }

    ReactiveCommand<> _changed;
};
}
