/*
 * Runs curl transfers side by side on one multi handle, driven by a shared background thread or,
 * in a simulation, by the main loop. Start queues a transfer under a mutex and wakes the worker,
 * which moves it to the running list and lets curl perform. A finished, disposed or overdue
 * transfer is taken off curl and posted to the main loop, which reports the result unless the
 * transfer has been disposed.
 */
#include "Engine/Net/Transfer.h"

#include "Engine/Base/Loop.h"
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Net/Endpoint.h"

#include <algorithm>
#include <cmath>
#include <list>
#include <mutex>
#include <thread>
#include <utility>

namespace Engine
{
namespace
{
class TransferThread final : private SimulatedClock::IWorker
{
public:
    TransferThread()
    {
        if (SimulatedClock* simulation = SimulatedClock::Current())
            _simulatedThread = simulation->Add(*this);
        else
            _thread = std::thread([this] { Run(); });
    }

    // The flag is set before the wake-up, so the woken loop sees it. The thread must be joined
    // before the multi handle is touched here. Transfers still running end without a report.
    ~TransferThread()
    {
        _isStopping = true;
        Wake();
        if (_thread.joinable())
            _thread.join();
        for (const auto& transfer : _running)
            curl_multi_remove_handle(_multi, transfer->Handle());
        curl_multi_cleanup(_multi);
    }

    void Add(std::shared_ptr<Transfer> transfer)
    {
        const std::lock_guard lock(_mutex);
        _added.push_back(std::move(transfer));
        Wake();
    }

    // Curl remembers a wake-up that comes between two polls, so none is lost.
    void Wake() { curl_multi_wakeup(_multi); }

private:
    void Run()
    {
        // Only an upper bound: socket activity, curl's own timers and Wake end the poll earlier.
        constexpr int LongestSleepMs = 60'000;
        while (!_isStopping)
        {
            Perform();
            curl_multi_poll(_multi, nullptr, 0, LongestSleepMs, nullptr);
        }
    }

    bool Work() override
    {
        if (_running.empty() && _added.empty())
            return false;
        // Asked before Perform, which uses up the readiness.
        const bool wasReady = !_added.empty() || IsReady();
        const size_t countBefore = _running.size();
        Perform();
        return wasReady || _running.size() != countBefore;
    }

    /// Whether a transfer can go on without waiting.
    bool IsReady() const
    {
        int readySockets = 0;
        long waitMs = -1;
        curl_multi_poll(_multi, nullptr, 0, 0, &readySockets);
        // Gives -1 when no timer is set and 0 when one is due now.
        curl_multi_timeout(_multi, &waitMs);
        return readySockets > 0 || waitMs == 0;
    }

    void Perform()
    {
        // Additions come first, so that a transfer disposed while queued is in _running when
        // DropEnded hands it back.
        TakeAdded();
        DropEnded();
        int count = 0;
        curl_multi_perform(_multi, &count);
        // Removing the handle invalidates the message, so HandBack gets its contents by value.
        while (const CURLMsg* message = curl_multi_info_read(_multi, &count))
            HandBack(message->easy_handle, message->data.result);
    }

    void TakeAdded()
    {
        const std::lock_guard lock(_mutex);
        for (auto& transfer : std::exchange(_added, {}))
        {
            curl_multi_add_handle(_multi, transfer->Handle());
            _running.push_back(std::move(transfer));
        }
    }

    void DropEnded()
    {
        for (auto next = _running.begin(); next != _running.end();)
            if (const Transfer& transfer = **next++; transfer.IsDisposed())
                HandBack(transfer.Handle(), CURLE_ABORTED_BY_CALLBACK);
            else if (transfer.IsOverdue())
                HandBack(transfer.Handle(), CURLE_OPERATION_TIMEDOUT);
    }

    /// Also a disposed transfer goes back, because what its callbacks hold must die on the main loop.
    void HandBack(CURL* handle, CURLcode result)
    {
        // Must precede the post, since the main loop may destroy the transfer and its handle right
        // away.
        curl_multi_remove_handle(_multi, handle);
        const auto found = std::ranges::find(_running, handle, &Transfer::Handle);
        Loop::Post([transfer = std::move(*found), result] {
            // Asked again, since the transfer may have been disposed while this was waiting.
            if (transfer->IsDisposed())
                return;
            transfer->Dispose();
            transfer->Report(result);
        });
        _running.erase(found);
    }

    CURLM* _multi = curl_multi_init();
    // Used only by the worker, and by the destructor after the join.
    std::list<std::shared_ptr<Transfer>> _running;
    std::mutex _mutex;
    std::vector<std::shared_ptr<Transfer>> _added;
    std::atomic<bool> _isStopping = false;
    std::thread _thread;
    DisposableSlot _simulatedThread;
};

std::unique_ptr<TransferThread>& SharedThread()
{
    static std::unique_ptr<TransferThread> thread;
    // The pointer is already null while the thread winds down, so a Dispose during that time wakes
    // nothing. A later Start makes a new thread.
    static LoopHook endHook(Phase::EndSystems, [] { std::exchange(thread, nullptr); });
    return thread;
}
}

Transfer::Transfer(const std::string& host, int port, const char* protocols, float timeoutSeconds)
    : _handle(curl_easy_init())
{
    if (!_handle)
        throw std::runtime_error("Cannot start a transfer");
    Set(CURLOPT_PROTOCOLS_STR, protocols);
    Set(CURLOPT_REDIR_PROTOCOLS_STR, protocols);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L); // never wait for a name look-up that hangs

    const SimulatedClock* simulation = SimulatedClock::Current();
    if (simulation || Dns::IsLoopback(host))
        Set(CURLOPT_NOPROXY, "*");
    // Curl's time-out goes by real time, so a simulation keeps its own deadline. Otherwise at
    // least 1 ms is set, because curl takes 0 as no limit: 0.0004 s would round to 0.
    if (simulation)
    {
        Set(CURLOPT_ABSTRACT_UNIX_SOCKET, simulation->SocketName(port).c_str());
        _deadline = simulation->Seconds() + timeoutSeconds;
    }
    else
        Set(CURLOPT_TIMEOUT_MS, std::max(1L, std::lround(timeoutSeconds * 1000)));
}

bool Transfer::IsOverdue() const
{
    // The deadline exists only in a simulation, so the clock is not touched without one.
    return _deadline && SimulatedClock::Current()->Seconds() > *_deadline;
}

Transfer::~Transfer()
{
    // Before the lists, which curl uses without copying.
    curl_easy_cleanup(_handle);
    for (curl_slist* list : _lists)
        curl_slist_free_all(list);
}

void Transfer::SetList(CURLoption option, const std::vector<std::string>& lines)
{
    curl_slist*& list = _lists.emplace_back();
    for (const std::string& line : lines)
        list = curl_slist_append(list, line.c_str());
    Set(option, list);
}

void Transfer::Start()
{
    auto& thread = SharedThread();
    if (!thread)
        thread = std::make_unique<TransferThread>();
    // The transfer must be owned by a shared_ptr; the worker's share keeps it alive until it is
    // handed back.
    thread->Add(shared_from_this());
}

void Transfer::Dispose()
{
    // Only the first call wakes the worker, which would otherwise notice the disposal only after
    // its sleep.
    if (!_isDisposed.exchange(true) && SharedThread())
        SharedThread()->Wake();
}
}
