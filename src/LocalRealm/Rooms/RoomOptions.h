#pragma once

#include <string>

namespace LocalRealm
{
struct RoomOptions
{
    /// With one player they fill a room.
    static constexpr int MaxRiders = 19;

    /// On loopback, for the message stream and for room requests; 0 takes any free one. Clients come back to a
    /// restarted server only on the same ports.
    int RealtimePort = 0;
    int WWWPort = 0;

    /// The world of the rooms that the server opens by itself.
    std::string World = "Varnholt";
    /// Scripted riders in the first room of each language, `MaxRiders` at most. The second gets half as many.
    int Riders = 0;

    /// Seconds between two signs of life to each client, which gives a silent server up after 10 seconds.
    double HeartbeatSeconds = 2;
    /// A client that says nothing for that long has left.
    double SilenceSeconds = 10;
};
}
