/*
 * Tests the WebSocket frame codec on plain bytes and then whole sockets over the loopback. The
 * codec tests go through ReadAll, which turns a byte stream into a list of payloads, ended by the
 * error text if there is one. The socket tests gather what their callbacks report as strings in
 * one queue, and NextEvent takes them out in order, so a test reads as the sequence of events it
 * expects. The last test does the same for datagrams.
 */
#include "Engine/Base/Loop.h"
#include "Engine/Net/HttpServer.h"
#include "Engine/Net/Url.h"
#include "Engine/Net/WebSocket.h"
#include "Support/EngineTest.h"

#include <deque>

using namespace Engine;
using namespace testing;
using namespace std::string_literals;

namespace
{
constexpr FrameFormat WithIds{.IsMasked = true, .HasConnectionId = true, .IsBinaryOnly = true, .MaxMessageSize = 16384};

/// Feeds the bytes one at a time; an error ends the list.
std::vector<std::string> ReadAll(const FrameFormat& format, std::string_view bytes)
{
    FrameReader reader(format);
    std::vector<std::string> messages;
    try
    {
        for (const char byte : bytes)
        {
            // Single bytes make the reader stop at every possible point inside a header, mask or
            // payload.
            reader.Append({&byte, 1});
            while (const auto message = reader.Next())
                messages.emplace_back(message->Payload);
        }
    }
    catch (const FrameError& error)
    {
        // The error becomes the last element, so a test that expects only the error also proves
        // that no message came before it.
        messages.push_back(error.what());
    }
    return messages;
}

struct SocketTest : Testing::EngineTest
{
    // Stops the network callbacks while the queue and the server they use still exist.
    ~SocketTest() override { Thread.Stop(); }

    void Note(std::string event)
    {
        // Callbacks may come from the network thread. Posting to the loop means the queue is
        // touched only where the test itself runs, so it needs no lock.
        Loop::Post([this, event] { Events.push_back(event); });
    }

    std::shared_ptr<WebSocket> Connect(const std::string& path,
                                       const WebSocketOptions& options = WebSocketOptions::Client())
    {
        return WebSocket::Connect(Thread, Url::Parse(Server.Address() + path).value(), options,
                                  {.OnOpen = [this] { Note("open"); },
                                   .OnMessage = [this](const auto& message) { Note(std::string(message.Payload)); },
                                   .OnClosed = [this](const std::string& error) { Note("closed: " + error); }});
    }

    std::string NextEvent()
    {
        // The text stands for a wait that ran out and makes the comparison in the test fail
        // readably.
        if (!RunUntil([this] { return !Events.empty(); }))
            return "nothing";
        const std::string event = Events.front();
        Events.pop_front();
        return event;
    }

    std::deque<std::string> Events;
    NetThread Thread;
    HttpServer Server{Thread};
};
}

TEST(WebSocketCodec, ReadsTheExamplesOfTheStandard)
{
    // 0x81 is a final text frame and 0x85 a set mask bit with length 5. The first byte unmasks as
    // 7F xor 37 = 48, an H.
    EXPECT_THAT(ReadAll({.IsMasked = true}, "\x81\x85\x37\xfa\x21\x3d\x7f\x9f\x4d\x51\x58"), ElementsAre("Hello"));
    // The ping 0x89 sits between the two halves of a message. It is complete at once and so comes
    // out first, without disturbing the text being gathered.
    EXPECT_THAT(ReadAll({}, "\x01\x03Hel"
                            "\x89\x01?"
                            "\x80\x02lo"),
                ElementsAre("?", "Hello"));
}

TEST(WebSocketCodec, WritesEachLengthInItsShortestForm)
{
    // The number 258 is written as 0 0 1 2, high byte first. Length 125 still fits beside the mask
    // bit, 7D + 80 = FD; 300 takes the marker 126 and two bytes, 01 2C; 65536 no longer fits in
    // two and takes the marker 127 and eight.
    const std::pair<size_t, std::string> cases[] = {
        {125, "\0\0\1\2\x82\xFD"s}, {300, "\0\0\1\2\x82\xFE\x01\x2C"s}, {65536, "\0\0\1\2\x82\xFF\0\0\0\0\0\1\0\0"s}};
    for (const auto& [size, header] : cases)
    {
        const FrameFormat format{.IsMasked = true, .HasConnectionId = true};
        const std::string payload(size, 'x');
        std::string frame;
        AppendFrame(frame, format, Opcode::Binary, payload, 258);
        EXPECT_THAT(frame, StartsWith(header));
        // The four extra bytes are the mask key.
        EXPECT_EQ(frame.size(), header.size() + 4 + size);
        EXPECT_THAT(ReadAll(format, frame), ElementsAre(payload));
    }
}

TEST(WebSocketCodec, RefusesABadFrameByItsHeaderAlone)
{
    const std::string id(4, '\0');
    // An unfinished binary message of one byte; the zero mask leaves the x as it is.
    const std::string fragment = id + "\x02\x81\0\0\0\0x"s;
    // Each bad frame breaks off within its header, so the reader must refuse it without waiting
    // for the payload. The limit is 16384, hex 4000: one frame announces 4001, and another
    // announces 4000 after the fragment's single byte, so the sum of the parts is what counts.
    const std::pair<std::string, std::string> cases[] = {
        {id + "\x82\x01", "Message expected mask to be True but was False"},
        {id + "\x81\x81", "Expected opcode to be binary or close"},
        {id + "\x08\x81", "Expected opcode to be binary"},
        {fragment + id + "\x82\x81", "Expected opcode to be Continuation"},
        {id + "\x82\x80", "Message length was zero"},
        {id + "\x82\xFE\x40\x01", "Message length is greater than max length"},
        {fragment + id + "\x80\xFE\x40\0"s, "Message length is greater than max length"},
        {id + "\x82\xFF" + std::string(8, '\xFF'), "Can't receive payloads larger that int.max: 2147483647"},
    };
    for (const auto& [bytes, error] : cases)
        EXPECT_THAT(ReadAll(WithIds, bytes), ElementsAre(error));
}

TEST_F(SocketTest, MessagesCrossInOrderUntilOneSideCloses)
{
    Server.Route("/echo", [](const HttpExchange& exchange) {
        const auto socket = WebSocket::Accept(exchange, WebSocketOptions::Server());
        // The handler holds the shared pointer, which keeps the server's socket alive after the
        // route has returned.
        socket->SetHandlers({.OnMessage = [socket](const FrameReader::Message& message) {
            message.Payload == "bye" ? socket->Close() : void(socket->Send(message.Kind, message.Payload));
        }});
        socket->Send(Opcode::Text, "welcome");
    });
    const auto socket = Connect("/echo");
    ASSERT_EQ(NextEvent(), "open");
    const std::string large(1 << 20, 'x');
    // All three go out without waiting for an echo, so the server's close must not overtake the
    // large answer still on its way.
    for (const std::string& text : {large, "small"s, "bye"s})
        EXPECT_TRUE(socket->Send(Opcode::Text, text));

    for (const std::string& expected : {"welcome"s, large, "small"s, "closed: "s})
        EXPECT_TRUE(NextEvent() == expected);
    EXPECT_FALSE(socket->Send(Opcode::Text, "too late"));
}

TEST_F(SocketTest, ARefusedHandshakeAndASilentPeerEndWithAnError)
{
    Connect("/nothing");
    EXPECT_THAT(NextEvent(), StartsWith("closed: The handshake was refused"));

    Server.Route("/deaf", [](const HttpExchange& exchange) {
        // Takes the connection's handlers away from the socket, so the handshake succeeds but no
        // ping is ever answered.
        WebSocket::Accept(exchange, WebSocketOptions::Server())->Connection().SetHandlers({});
    });
    WebSocketOptions options = WebSocketOptions::Client();
    // Several pings fit into the 0.2 seconds of silence, so a peer that is merely idle would have
    // shown a sign of life.
    options.PingSeconds = 0.05;
    options.Tcp.ReceiveTimeoutSeconds = 0.2;
    Connect("/deaf", options);
    EXPECT_EQ(NextEvent(), "open");
    EXPECT_EQ(NextEvent(), "closed: The peer has fallen silent");
}

TEST_F(SocketTest, StoppingWaitsForNoPeerAndLetsGoOfEverything)
{
    Server.Route("/hang", [this](const HttpExchange&) { Note("asked"); });
    // The route never replies, so the handshake stays open. Only a weak pointer is kept: if it has
    // expired after Stop, the thread has let go of the last owner.
    const std::weak_ptr<WebSocket> socket = Connect("/hang");
    // A timer this far ahead must not hold up Stop either.
    Thread.After(100'000, [] {});
    ASSERT_EQ(NextEvent(), "asked");
    Thread.Stop();
    EXPECT_TRUE(socket.expired());
}

TEST_F(SocketTest, ADatagramIsAnsweredToItsSender)
{
    // Declared before Bind because the handler refers to it; the first datagram is sent only after
    // the assignment.
    std::shared_ptr<UdpSocket> server;
    server = UdpSocket::Bind(Thread, {}, [&](std::string_view bytes, const Endpoint& sender) {
        server->SendTo(sender, std::string(bytes) + "!");
    });
    const Endpoint at{.Port = server->Port()};
    UdpSocket::Connect(Thread, at, [this](std::string_view bytes, const Endpoint&) {
        Note(std::string(bytes));
    })->SendTo(at, "hello");
    EXPECT_EQ(NextEvent(), "hello!");
    // The port is still held by the server, so a second bind must throw.
    EXPECT_THROW(UdpSocket::Bind(Thread, at, nullptr), std::system_error);
}
