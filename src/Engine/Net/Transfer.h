#pragma once

// Only for the .cpp files of this folder: it brings in libcurl.

#include "Engine/Base/Disposable.h"

#include <atomic>
#include <curl/curl.h>
#include <optional>
#include <string>

namespace Engine
{
/// One exchange with a server. It is made, started, disposed and reported on the main loop; in between, the one thread
/// of all transfers works on it. `Loop::Reset` ends them all.
class Transfer : public Disposable::Target, public std::enable_shared_from_this<Transfer>
{
public:
    ~Transfer() override;

    void Start();
    void Dispose() override;
    bool IsDisposed() const override { return _isDisposed; }

    CURL* Handle() const { return _handle; }
    /// Whether its time is up in a simulation, whose clock the library cannot know.
    bool IsOverdue() const;
    /// Called on the main loop, unless disposed before.
    virtual void Report(CURLcode result) = 0;

protected:
    /// `protocols` is a list like "http,https".
    Transfer(const std::string& host, int port, const char* protocols, float timeoutSeconds);

    void Set(CURLoption option, auto value) { curl_easy_setopt(_handle, option, value); }
    void SetList(CURLoption option, const std::vector<std::string>& lines);

private:
    CURL* _handle;
    std::vector<curl_slist*> _lists;
    /// In seconds of the simulation.
    std::optional<double> _deadline;
    std::atomic<bool> _isDisposed = false;
};
}
