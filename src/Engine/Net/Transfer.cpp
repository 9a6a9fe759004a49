#include "Engine/Net/Transfer.h"

#include "Engine/Base/Loop.h"
#include "Engine/Net/Endpoint.h"

#include <mutex>
#include <thread>

namespace Engine
{
namespace
{
class TransferThread
{
public:
    ~TransferThread()
    {
        _isStopping = true;
        Wake();
        _thread.join();
        for (const auto& [handle, transfer] : _running)
            curl_multi_remove_handle(_multi, handle);
        curl_multi_cleanup(_multi);
    }

    void Add(std::shared_ptr<Transfer> transfer)
    {
        const std::lock_guard lock(_mutex);
        _added.push_back(std::move(transfer));
        Wake();
    }

    void Wake() { curl_multi_wakeup(_multi); }

private:
    void Run()
    {
        constexpr int LongestSleepMs = 60'000;
        while (!_isStopping)
        {
            TakeAdded();
            DropDisposed();
            int count = 0;
            curl_multi_perform(_multi, &count);
            while (const CURLMsg* message = curl_multi_info_read(_multi, &count))
                HandBack(message->easy_handle, message->data.result);
            curl_multi_poll(_multi, nullptr, 0, LongestSleepMs, nullptr);
        }
    }

    void TakeAdded()
    {
        const std::lock_guard lock(_mutex);
        for (auto& transfer : std::exchange(_added, {}))
        {
            CURL* handle = transfer->Handle();
            curl_multi_add_handle(_multi, handle);
            _running.emplace(handle, std::move(transfer));
        }
    }

    void DropDisposed()
    {
        for (auto next = _running.begin(); next != _running.end();)
            if (const auto& [handle, transfer] = *next++; transfer->IsDisposed())
                HandBack(handle, CURLE_ABORTED_BY_CALLBACK);
    }

    /// Also a disposed transfer goes back, because what its callbacks hold must die on the main loop.
    void HandBack(CURL* handle, CURLcode result)
    {
        curl_multi_remove_handle(_multi, handle);
        Loop::Post([transfer = std::move(_running.extract(handle).mapped()), result] {
            if (transfer->IsDisposed())
                return;
            transfer->Dispose();
            transfer->Report(result);
        });
    }

    CURLM* _multi = curl_multi_init();
    std::unordered_map<CURL*, std::shared_ptr<Transfer>> _running;
    std::mutex _mutex;
    std::vector<std::shared_ptr<Transfer>> _added;
    std::atomic<bool> _isStopping = false;
    std::thread _thread{[this] { Run(); }};
};

std::unique_ptr<TransferThread>& SharedThread()
{
    static std::unique_ptr<TransferThread> thread;
    static LoopHook endHook(Phase::EndSystems, [] { std::exchange(thread, nullptr); });
    return thread;
}
}

Transfer::Transfer(const std::string& host, const char* protocols, float timeoutSeconds) : _handle(curl_easy_init())
{
    if (!_handle)
        throw std::runtime_error("Cannot start a transfer");
    Set(CURLOPT_PROTOCOLS_STR, protocols);
    Set(CURLOPT_REDIR_PROTOCOLS_STR, protocols);
    Set(CURLOPT_TIMEOUT_MS, std::max(1L, std::lround(timeoutSeconds * 1000)));
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L); // never wait for a name look-up that hangs
    if (Dns::IsLoopback(host))
        Set(CURLOPT_NOPROXY, "*");
}

Transfer::~Transfer()
{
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
    thread->Add(shared_from_this());
}

void Transfer::Dispose()
{
    if (!_isDisposed.exchange(true) && SharedThread())
        SharedThread()->Wake();
}
}
