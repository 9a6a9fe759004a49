/*
 * Defines what each synchronised component puts into a message. A payload names its fields once
 * through `PAYLOAD`; `NetworkBinaryWriter` walks that list forwards and `NetworkBinaryReader`
 * backwards, so both directions follow from the same line. No field names or tags are sent, which
 * means that adding, removing, reordering or retyping a field changes the format for all clients
 * at once. The payload has to fit its buffer together with the 9 bytes of the header.
 */
#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Engine/Base/Quaternion.h"
#include "Runtime/Game.h"
#include "Shared/DeliveryMissionPackageTypes.h"
#include "Shared/UserActiveState.h"

#include <tuple>

/// Lists a payload's fields in the order they are written; they are read in the opposite order.
#define PAYLOAD(...)                                                                                                   \
    static auto Fields(auto& self)                                                                                     \
    {                                                                                                                  \
        return std::tie(__VA_ARGS__);                                                                                  \
    }

// What the synchronised components say. `BufferSize` is rounded up to a pool's size, and that many bytes are sent.
namespace Game::Realtime
{
constexpr int DefaultBufferSize = 1024;

struct PositionPayload
{
    Vector3 Position;
    Quaternion Rotation;

    // `Fields` takes `self` as `auto&`, so the one list serves a const payload being written and a
    // mutable one being read.
    PAYLOAD(self.Position, self.Rotation)
    static constexpr int BufferSize = 64;
};

struct BikePhysicsPayload
{
    Vector3 Velocity;
    bool IsAnyWheelGrounded = false;
    float LeanAngle = 0;
    float SteerAngle = 0;
    float VisualWheeleeAngle = 0;
    float DriftPower = 0;
    bool IsRearWheelGrounded = false;

    // Fields are copied one by one, so a bool takes one byte and the struct's padding is not sent.
    PAYLOAD(self.Velocity, self.IsAnyWheelGrounded, self.LeanAngle, self.SteerAngle, self.VisualWheeleeAngle,
            self.DriftPower, self.IsRearWheelGrounded)
    static constexpr int BufferSize = 64;
};

struct StuntPayload
{
    /// The button of the stunt to show; 0 for none.
    int32_t LastStuntId = 0;
    /// Stunt codes by button.
    OrderedMap<int32_t, std::string> Equipped;

    // In 256 bytes, the header, the id and the entry count take 17, which leaves 239. An entry
    // costs 9 bytes besides its code, as long as the code is shorter than 128 bytes.
    PAYLOAD(self.LastStuntId, self.Equipped)
    static constexpr int BufferSize = 256;
};

struct CustomizationPayload
{
    int32_t BikeId = 0;
    int32_t FlagId = 0;
    int32_t ColorFrontId = 0;
    int32_t ColorMiddleId = 0;
    int32_t ColorRearId = 0;
    std::string Username;

    // The header and five ids take 29 of 512 bytes, and a long name needs 6 more for its lengths,
    // so 477 remain for the name itself.
    PAYLOAD(self.BikeId, self.FlagId, self.ColorFrontId, self.ColorMiddleId, self.ColorRearId, self.Username)
    static constexpr int BufferSize = 512;
};

struct EmoticonPayload
{
    std::string EmoticonId;

    PAYLOAD(self.EmoticonId)
    static constexpr int BufferSize = 58;
};

struct ActiveStatePayload
{
    UserActiveState State = UserActiveState::InGarage;

    // An enum travels as its raw bytes, so changing its underlying type changes the message.
    PAYLOAD(self.State)
    static constexpr int BufferSize = 24;
};

struct NitroActivityPayload
{
    bool IsActive = false;

    PAYLOAD(self.IsActive)
    static constexpr int BufferSize = DefaultBufferSize;
};

struct NitroCustomizationPayload
{
    int32_t FireColorId = 0;
    int32_t TraceShapeId = 0;
    int32_t TraceColorId = 0;

    PAYLOAD(self.FireColorId, self.TraceShapeId, self.TraceColorId)
    static constexpr int BufferSize = DefaultBufferSize;
};

struct CargoPayload
{
    DeliveryMissionPackageTypes PackageType = DeliveryMissionPackageTypes::Unknown;

    PAYLOAD(self.PackageType)
    static constexpr int BufferSize = DefaultBufferSize;
};

struct GenderPayload
{
    bool IsMale = false;

    PAYLOAD(self.IsMale)
    static constexpr int BufferSize = DefaultBufferSize;
};

struct EventRegisterPayload
{
    std::string Uuid;
    std::string EventId;

    // Header and lengths take 19 of 128 bytes; the two texts share the other 109.
    PAYLOAD(self.Uuid, self.EventId)
    static constexpr int BufferSize = 128;
    bool operator==(const EventRegisterPayload&) const = default;
};

struct EventUnregisterPayload
{
    std::string EventId;

    PAYLOAD(self.EventId)
    static constexpr int BufferSize = 64;
};

struct EventScoresPayload
{
    int32_t Scores = 0;

    PAYLOAD(self.Scores)
    static constexpr int BufferSize = 32;
};

struct EventReadyPayload
{
    bool IsReady = false;

    PAYLOAD(self.IsReady)
    static constexpr int BufferSize = 64;
};

struct ChatPayload
{
    /// A JSON list of `ChatMessage`.
    std::string Messages;

    // The buffer equals `MaxComponentMessageSize`, so it cannot grow without raising that limit.
    // About 2033 bytes are left for the JSON.
    PAYLOAD(self.Messages)
    static constexpr int BufferSize = 2048;
};

struct CarParamsPayload
{
    int32_t CarSkinTemplateId = 0;

    PAYLOAD(self.CarSkinTemplateId)
    static constexpr int BufferSize = DefaultBufferSize;
};

struct CarWaypointsPayload
{
    int32_t Current = 0;
    int32_t Next = 0;
    int32_t AfterNext = 0;

    PAYLOAD(self.Current, self.Next, self.AfterNext)
    static constexpr int BufferSize = DefaultBufferSize;
};
}

#undef PAYLOAD
