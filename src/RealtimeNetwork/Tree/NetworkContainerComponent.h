#pragma once

#include "Engine/Base/OrderedMap.h"
#include "RealtimeNetwork/Protocol/ControlMessages.h"
#include "Runtime/BufferPool.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class NetworkBinaryReader;
class NetworkBinaryWriter;
class NetworkContainerComponent;
class NetworkObjectFactory;

struct NetworkContainerParams
{
    /// Its id among the children of its parent.
    int64_t ID = 0;
    /// The realtime id of the player it belongs to.
    int64_t OwnerId = 0;
    bool IsMy = false;
    Ref<NetworkContainerComponent> ParentSender;
    Ref<NetworkObjectFactory> Factory;
    /// The message that spawned an object under a player.
    std::optional<Realtime::CreateObject> CreateObject;
};

/// A node of the tree that a room keeps in step. A message goes up from the node that sends it, each node adding its
/// fields and its id, and comes down the same path on the other clients. Nodes are pooled: what subscribes to one must
/// end that when the node's player or object is destroyed.
class NetworkContainerComponent : public InitializableComponent<NetworkContainerParams>
{
    GAME_COMPONENT(NetworkContainerComponent, NetworkContainerParams)

    using Nodes = OrderedMap<int64_t, Ref<NetworkContainerComponent>>;

    int64_t Id() const { return _id; }
    int64_t OwnerId() const { return InputParams().OwnerId; }
    bool IsMy() const { return InputParams().IsMy; }
    const std::optional<Realtime::CreateObject>& CreateObjectDto() const { return InputParams().CreateObject; }

    virtual bool CanRead() const { return !IsMy() && !BlockRead; }
    virtual bool CanWrite() const { return IsMy() && !BlockWrite; }
    /// Real seconds between the last two messages that this node sent or received.
    float SyncDeltaTime() const { return _syncDeltaTime; }

    /// Sends this node's fields, if it may. Throws `std::length_error` if they outgrow its buffer.
    void Send();
    /// Tells a newcomer what it must know.
    virtual void ResendData() { Send(); }
    /// Throws `Realtime::MessageError`, and then nothing has changed.
    void Receive(NetworkBinaryReader& reader);

    /// False, and an error in the log, if the id is taken.
    bool AddNetworkReceiver(int64_t id, NetworkContainerComponent& receiver);
    bool RemoveNetworkReceiver(int64_t id);
    /// Null if there is none.
    NetworkContainerComponent* GetNetworkReceiver(int64_t id) const;

    /// Null if the id is taken, the type is none that can be owned, or this node owns all it may.
    NetworkContainerComponent* SpawnObject(const Realtime::CreateObject& record);
    /// False if this node owns no such object.
    bool DestroySpawnedObject(const Realtime::DestroyObject& record);
    const Nodes& OwnedObjects() const { return _ownedObjects; }

    void Dispose() override;

    bool BlockRead = false;
    bool BlockWrite = false;

protected:
    void Init() override;
    void OnDestroyed() override;

    virtual void Write(NetworkBinaryWriter&) {}
    virtual void Read(NetworkBinaryReader&) {}
    /// Adds this node's part to a message from below, and passes it up.
    virtual void Forward(NetworkBinaryWriter& writer, Realtime::MessageType type, Realtime::Protocol protocol);

    virtual Realtime::MessageType SentMessageType() const { return Realtime::MessageType::Message; }
    virtual Realtime::Protocol ProtocolType() const { return Realtime::Protocol::Tcp; }
    virtual int BufferSize() const;

    const Nodes& NetworkReceivers() const { return _receivers; }
    void SetId(int64_t id) { _id = id; }

private:
    void NoteMessage();

    int64_t _id = 0;
    Nodes _receivers;
    Nodes _ownedObjects;
    /// Taken at the first message, which most nodes never send.
    ArrayBuffer<char> _buffer;
    double _lastUpdateTime = 0;
    float _syncDeltaTime = 1;
};
}
