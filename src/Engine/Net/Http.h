#pragma once

#include "Engine/Tasks/Task.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Engine
{
struct HttpRequest
{
    std::string Url;
    /// With a body the request is a POST.
    std::optional<std::string> Body;
    /// Whole lines: "Content-Type: application/json".
    std::vector<std::string> Headers;
    /// Counts for all of it, from the name look-up to the last byte; real time.
    float TimeoutSeconds = 10;
    /// A longer answer is refused, before its first byte if it announces its length.
    size_t MaxBytes = 16 << 20;
    /// Called on the main loop, at most once a frame. `total` is 0 while unknown.
    std::function<void(size_t received, size_t total)> OnProgress;
};

enum class HttpFailure
{
    None,
    CannotConnect,
    Timeout,
    TooLarge,
    Other,
};

struct HttpResponse
{
    HttpFailure Failure = HttpFailure::None;
    /// What went wrong, for people; never contains the request's query.
    std::string Error;
    int Status = 0;
    std::string Body;
    /// How long the transfer took, whatever the frame rate.
    double Seconds = 0;

    /// A whole answer came, of any status.
    bool IsAnswered() const { return Failure == HttpFailure::None; }
    bool IsSuccess() const { return IsAnswered() && Status >= 200 && Status < 300; }
};

/// Requests to http and https addresses, any number at once, on one thread of their own. Proxy settings of the
/// environment are followed, except for this machine's own addresses.
namespace Http
{
/// `onDone` runs once on the main loop, unless the handle is disposed first; that also ends the transfer.
[[nodiscard]] Disposable Send(HttpRequest request, std::function<void(HttpResponse)> onDone);
/// Sends a request as a task, which never fails. Cancelling it ends the transfer.
Task<HttpResponse> Fetch(HttpRequest request);

/// Sends requests for `host` that name no port to `port`, until the handle is disposed. It lets a server that may not
/// open port 80 answer addresses that cannot carry a port.
[[nodiscard]] Disposable MapDefaultPort(std::string host, int port);
}
}
