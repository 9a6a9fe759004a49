/*
 * Moves messages through a tree of nodes and keeps track of each node's children. Send starts at
 * one node and Forward climbs through the parents, all adding to one writer; Receive walks down
 * and takes the parts in the opposite order. `_receivers` routes by id, while `_ownedObjects`
 * lists just the children made by SpawnObject, which stand in both maps. Disposal unlinks a node
 * from its parent and releases its buffer.
 */
#include "RealtimeNetwork/Tree/NetworkContainerComponent.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"
#include "RealtimeNetwork/Protocol/NetworkBinaryReader.h"
#include "RealtimeNetwork/Protocol/NetworkBinaryWriter.h"
#include "RealtimeNetwork/Protocol/Payloads.h"
#include "RealtimeNetwork/Tree/NetworkObjectFactory.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_TYPE(NetworkContainerComponent, Component);

namespace
{
/// Its sizes show on the wire, because a buffer is sent whole: 20, 34, 56, 94, 157, 262, 438, 733, 1225 and 2048.
const BufferPool<char> messageBuffers(10, 20, Realtime::MaxComponentMessageSize);
}

void NetworkContainerComponent::Init()
{
    _id = InputParams().ID;
    _lastUpdateTime = Time::RealNow();
    _syncDeltaTime = 1;
}

void NetworkContainerComponent::Dispose()
{
    const Ref<NetworkContainerComponent> parent = InputParams().ParentSender;
    // The id may already be gone from the parent or belong to another node by now, so only an
    // entry that still points here is removed.
    if (parent && parent->GetNetworkReceiver(_id) == this)
        parent->RemoveNetworkReceiver(_id);
    _buffer.Release();
    BlockRead = false;
    BlockWrite = false;
    InitializableComponentBase::Dispose();
}

void NetworkContainerComponent::OnDestroyed()
{
    // A scene may end with its room still joined; then there is no pool to go back to.
    SetOnDispose(nullptr);
    for (const auto& [id, object] : _ownedObjects)
        if (object)
            object->SetOnDispose(nullptr);
    InitializableComponentBase::OnDestroyed();
}

int NetworkContainerComponent::BufferSize() const
{
    return Realtime::DefaultBufferSize;
}

void NetworkContainerComponent::Send()
{
    if (!CanWrite())
        return;
    // Dispose releases the buffer, so a node that is used again takes a new one at its first
    // message.
    if (_buffer.Count() == 0)
        _buffer = messageBuffers.Take(BufferSize());
    NetworkBinaryWriter writer(_buffer.Array());
    Forward(writer, SentMessageType(), ProtocolType());
}

void NetworkContainerComponent::Forward(NetworkBinaryWriter& writer, Realtime::MessageType type,
                                        Realtime::Protocol protocol)
{
    // Only the node that starts a message asks CanWrite; a parent adds its part here whatever its
    // own block flags say.
    NoteMessage();
    Write(writer);
    // If node 7 sends under node 3, the order written is 7's fields, 7, 3's fields, 3. Receive on
    // node 3 then takes 3's fields, reads 7 and leaves the rest to that child. Changing the order
    // here means changing Receive too.
    writer.Write(_id);
    if (const Ref<NetworkContainerComponent>& parent = InputParams().ParentSender)
        parent->Forward(writer, type, protocol);
}

void NetworkContainerComponent::Receive(NetworkBinaryReader& reader)
{
    if (!CanRead())
        return;
    NoteMessage();
    Read(reader);
    if (_receivers.IsEmpty())
        return;
    // A message for an id that is not registered here is dropped, though this node has already
    // read its own fields from it.
    if (NetworkContainerComponent* child = GetNetworkReceiver(reader.Read<int64_t>()))
        child->Receive(reader);
}

void NetworkContainerComponent::NoteMessage()
{
    const double now = Time::RealNow();
    // The exchange stores the new time and yields the old one: messages at 12.00 and 12.05 give
    // 0.05. The first is measured from Init.
    _syncDeltaTime = static_cast<float>(now - std::exchange(_lastUpdateTime, now));
}

bool NetworkContainerComponent::AddNetworkReceiver(int64_t id, NetworkContainerComponent& receiver)
{
    if (_receivers.Add(id, &receiver))
        return true;
    Log::Error(Format("Can't add NetworkReciever with id {0} on object {1}", id, GetSceneObject().Name()), this);
    return false;
}

bool NetworkContainerComponent::RemoveNetworkReceiver(int64_t id)
{
    _ownedObjects.Remove(id);
    return _receivers.Remove(id);
}

NetworkContainerComponent* NetworkContainerComponent::GetNetworkReceiver(int64_t id) const
{
    const Ref<NetworkContainerComponent>* child = _receivers.Find(id);
    return child ? child->Get() : nullptr;
}

NetworkContainerComponent* NetworkContainerComponent::SpawnObject(const Realtime::CreateObject& record)
{
    const bool isRoot =
        record.ObjectType == Realtime::PlayerRootObjectType || record.ObjectType == Realtime::RoomRootObjectType;
    if (isRoot || _receivers.Contains(record.ObjectId) || _ownedObjects.Count() >= Realtime::MaxOwnedObjects)
        return nullptr;

    // In the scene the object becomes a sibling of this node, as it gets the same scene parent;
    // only in the network tree is it a child.
    NetworkContainerComponent* object =
        InputParams().Factory->SpawnSceneObject(record, OwnerId(), *this, GetSceneObject().Parent());
    if (!object)
        return nullptr;
    _ownedObjects.Add(record.ObjectId, object);
    _receivers.Add(record.ObjectId, object);
    // Ties the object's life to this node: disposing of the owner disposes of what it spawned.
    object->AddTo(Disposables());
    return object;
}

bool NetworkContainerComponent::DestroySpawnedObject(const Realtime::DestroyObject& record)
{
    const Ref<NetworkContainerComponent>* owned = _ownedObjects.Find(record.ObjectId);
    if (!owned)
        return false;
    // `owned` points into the map, so the reference is copied before the removal takes that entry
    // away. When Dispose runs, the object no longer finds itself under its parent.
    const Ref<NetworkContainerComponent> object = *owned;
    RemoveNetworkReceiver(record.ObjectId);
    if (object)
        object->Dispose();
    return true;
}
}
