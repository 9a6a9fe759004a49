/*
 * Checks the realtime protocol byte by byte, and the texts around it: JSON records, stored dates
 * and endpoints. The helpers build the expected bytes by hand, so a mistake shared by writer and
 * reader still fails a test. ExpectBytes takes a payload through the writer, compares the bytes
 * and reads them back. The other tests feed input that must be refused, or compare a result with a
 * literal.
 */
#include "RealtimeNetwork/RoomTest.h"
#include "RealtimeNetwork/Transport/EndpointUtils.h"

using namespace Game;
using namespace Game::Realtime;
using namespace std::string_literals;

namespace
{
using RoomProtocol = Testing::EngineTest;

std::string Int(int32_t number)
{
    return {reinterpret_cast<const char*>(&number), sizeof number};
}

std::string Float(float number)
{
    return Int(std::bit_cast<int32_t>(number));
}

std::string ShortText(const std::string& text)
{
    // The prefix byte holds the text's size and the closing integer counts prefix and text
    // together, because the reader comes from the end: "ab" gives 2, a, b, 3. One prefix byte is
    // enough only up to 127 characters.
    return static_cast<char>(text.size()) + text + Int(text.size() + 1);
}

std::string MessageOf(const std::string& payload)
{
    // The length counts the nine header bytes too, so a payload of 4 bytes states 13.
    return Int(HeaderSize + payload.size()) + Int(0) + '\0' + payload;
}

template <class Payload>
void ExpectBytes(const Payload& payload, const std::string& bytes)
{
    SCOPED_TRACE(typeid(Payload).name());
    const std::string message = MessageOf(bytes);
    EXPECT_EQ(Testing::ComponentMessage(payload), message);
    const Payload read = NetworkBinaryReader(message).Read<Payload>();
    EXPECT_TRUE(Payload::Fields(read) == Payload::Fields(payload));
}

TEST_F(RoomProtocol, PayloadsHaveTheirBytes)
{
    ExpectBytes(PositionPayload{{1, 2, 3}, {4, 5, 6, 7}},
                Float(1) + Float(2) + Float(3) + Float(4) + Float(5) + Float(6) + Float(7));
    // The closing zero byte is a field that the initializer leaves at its default.
    ExpectBytes(BikePhysicsPayload{.Velocity = {1, 2, 3},
                                   .IsAnyWheelGrounded = true,
                                   .LeanAngle = 4,
                                   .SteerAngle = 5,
                                   .VisualWheeleeAngle = 6,
                                   .DriftPower = 7},
                Float(1) + Float(2) + Float(3) + '\1' + Float(4) + Float(5) + Float(6) + Float(7) + '\0');
    // Entries keep the order given, 2 before 1, and their count follows them.
    ExpectBytes(StuntPayload{3, {{2, "b"}, {1, "a"}}},
                Int(3) + Int(2) + ShortText("b") + Int(1) + ShortText("a") + Int(2));
    ExpectBytes(CustomizationPayload{.BikeId = 1, .FlagId = 2, .ColorFrontId = 3, .ColorMiddleId = 4, .ColorRearId = 5},
                Int(1) + Int(2) + Int(3) + Int(4) + Int(5) + '\0' + Int(1));
    ExpectBytes(NitroCustomizationPayload{.FireColorId = 1, .TraceShapeId = 2, .TraceColorId = 3},
                Int(1) + Int(2) + Int(3));
    ExpectBytes(CargoPayload{DeliveryMissionPackageTypes::Food}, Int(1));
    ExpectBytes(EventRegisterPayload{.Uuid = "u", .EventId = "e"}, ShortText("u") + ShortText("e"));
    ExpectBytes(CarWaypointsPayload{.Current = 5, .Next = 6, .AfterNext = 7}, Int(5) + Int(6) + Int(7));
    // 200 does not fit in seven bits: 0xC8 carries the low ones, 72, with the mark that another
    // byte follows, and 0x01 adds 128. The closing 202 counts both prefix bytes.
    ExpectBytes(ChatPayload{std::string(200, 'x')}, "\xC8\x01" + std::string(200, 'x') + Int(202));
}

TEST_F(RoomProtocol, NoLengthReachesOutsideItsMessage)
{
    // From the fifth case on the header is right and the damage lies in the fields, which are read
    // from the end. A count or closing length therefore comes first, and Int(200) would put the
    // start of its text far before the message.
    const std::pair<const char*, std::string> broken[] = {
        {"no header", "short"},
        {"longer than it is", Int(100) + Int(0) + '\0' + Int(0) + Int(0)},
        {"negative length", Int(-1) + Int(-1) + '\0' + Int(0) + Int(0)},
        {"shorter than its header", Int(3) + Int(0) + '\0' + Int(0) + Int(0)},
        {"fields in the header", MessageOf(Int(0))},
        {"more entries than bytes", MessageOf(Int(0) + Int(1) + ShortText("a") + Int(INT32_MAX))},
        {"text before the start", MessageOf(Int(0) + Int(1) + "\1a" + Int(200) + Int(1))},
        {"negative text", MessageOf(Int(0) + Int(1) + "\1a" + Int(-2) + Int(1))},
        {"text beyond its end", MessageOf(Int(0) + Int(1) + "\177a" + Int(2) + Int(1))},
        {"endless prefix", MessageOf(Int(0) + Int(1) + std::string(6, '\x80') + Int(6) + Int(1))},
        {"a button twice", MessageOf(Int(0) + Int(1) + ShortText("a") + Int(1) + ShortText("b") + Int(2))},
    };
    for (const auto& [name, bytes] : broken)
        EXPECT_THROW(NetworkBinaryReader(bytes).Read<StuntPayload>(), MessageError) << name;
}

TEST_F(RoomProtocol, ABufferKeepsNothingOfOlderMessagesAndNeverOverflows)
{
    std::string buffer(20, 'x');
    NetworkBinaryWriter writer(buffer);
    writer.Write(int64_t{7});
    EXPECT_THROW(writer.Write(1.0f), std::length_error);
    // Header and number take 17 of the 20 bytes, so the float's four do not fit, and the refused
    // write leaves nothing behind. The three spare bytes come out as zero, not as the x they held.
    EXPECT_EQ(writer.Finish(MessageType::Message), MessageOf(Int(7) + Int(0)) + "\0\0\0"s);
}

TEST_F(RoomProtocol, RequestsAndAnswersHaveTheirNames)
{
    EXPECT_EQ(Records::ToText(RoomList()), "{}");
    EXPECT_EQ(Records::ToText(ConnectToRoom{42, "r"}), R"({"PlayerId":42,"RoomId":"r"})");
    EXPECT_FALSE(FromJson<RoomListResponse>("{}").GameRooms);
    const auto answer = FromJson<ConnectToRoomResponse>(R"({"roomInfo":{"roomStatus":1,"maxCatMessage":5}})");
    EXPECT_EQ(answer.RoomInfo->RoomStatus, RoomStatus::Open);
    EXPECT_EQ(answer.RoomInfo->MaxCatMessage, 5);
    EXPECT_THAT(ToJson(ChatMessage()), testing::Not(testing::HasSubstr("MessageType")));
}

TEST_F(RoomProtocol, DatesAreReadInAnyZone)
{
    // POSIX gives this offset the opposite sign, so the zone is five and a half hours ahead of
    // UTC. The third text below names no zone and is read in this one.
    setenv("TZ", "XXX-05:30", 1);
    tzset();
    const IsoTime moment{1'700'000'000'250};
    EXPECT_EQ(moment.ToStored(), "2023-11-15T03:43:20.2500000+05:30");
    for (const char* text : {"2023-11-14T22:13:20.25Z", "2023-11-14T20:13:20.2500000-02:00", "2023-11-15T03:43:20.250"})
        EXPECT_EQ(IsoTime::FromStored(text), moment) << text;
    for (const char* text : {"", "yesterday", "2023-11-14T22:13:20 or so"})
        EXPECT_THROW(IsoTime::FromStored(text), std::invalid_argument) << text;
}

TEST_F(RoomProtocol, EndPointsAreParsed)
{
    EXPECT_EQ(EndpointUtils::Parse("10.0.0.1:80"), (Endpoint{"10.0.0.1", 80}));
    EXPECT_EQ(EndpointUtils::Parse("[::1]:80"), (Endpoint{"::1", 80}));
    EXPECT_EQ(EndpointUtils::Parse("::1", 5), (Endpoint{"::1", 5}));
    for (const char* text : {" ", "10.0.0.1", "10.0.0.1:70000", "10.0.0.1:x"})
        EXPECT_THROW(EndpointUtils::Parse(text), std::invalid_argument) << text;
    EXPECT_FALSE(EndpointUtils::TryParseNumeric("localhost:80"));
}
}
