/*
 * Runs HTTP requests through libcurl. `Send` parses the address, fills in a mapped port if it
 * names none, and starts an `HttpTransfer`; `Receive` then gathers the body piece by piece, and
 * `Report` turns the outcome into one response. `Fetch` wraps the same path in a task. The port
 * mappings have no lock, so `Send`, `MapDefaultPort` and its handle belong on one thread.
 */
#include "Engine/Net/Http.h"

#include "Engine/Base/Loop.h"
#include "Engine/Net/Transfer.h"
#include "Engine/Net/Url.h"
#include "Engine/Tasks/CompletionSource.h"

#include <algorithm>

namespace Engine::Http
{
namespace
{
constexpr long MaxRedirects = 5;

/// The latest mapping of a host holds.
class PortMap
{
public:
    static PortMap& Shared()
    {
        static PortMap map;
        return map;
    }

    Disposable Add(std::string host, int port)
    {
        // The handle removes its own entry by number, so an earlier mapping of the host shows
        // again: after adding 8080 and then 9090, disposing the second brings 8080 back.
        const int id = ++_lastId;
        _entries.push_back({id, std::move(host), port});
        return Disposable::FromAction([this, id] { std::erase_if(_entries, [id](auto& e) { return e.Id == id; }); });
    }

    std::optional<int> Find(const std::string& host) const
    {
        const auto found = std::ranges::find(_entries.rbegin(), _entries.rend(), host, &Entry::Host);
        return found == _entries.rend() ? std::nullopt : std::optional(found->Port);
    }

private:
    struct Entry
    {
        int Id;
        std::string Host;
        int Port;
    };

    std::vector<Entry> _entries;
    int _lastId = 0;
    // Clears the entries but not `_lastId`, so a handle from before the reset cannot hit a newer
    // entry.
    Disposable _reset = Loop::Subscribe(Phase::EndSystems, [this] { _entries.clear(); });
};

HttpFailure ToFailure(CURLcode result)
{
    switch (result)
    {
    case CURLE_OK: return HttpFailure::None;
    case CURLE_COULDNT_RESOLVE_PROXY:
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT: return HttpFailure::CannotConnect;
    case CURLE_OPERATION_TIMEDOUT: return HttpFailure::Timeout;
    // The first is libcurl refusing an announced length, the second `Receive` refusing a piece
    // that goes over the limit.
    case CURLE_FILESIZE_EXCEEDED:
    case CURLE_WRITE_ERROR: return HttpFailure::TooLarge;
    default: return HttpFailure::Other;
    }
}

class HttpTransfer final : public Transfer
{
public:
    /// Without a well-formed `url` the transfer starts all the same, and fails like any other.
    HttpTransfer(const std::optional<Url>& url, HttpRequest request, std::function<void(HttpResponse)> onDone)
        : Transfer(url ? url->Host : "", url ? url->PortOrDefault() : 0, "http,https", request.TimeoutSeconds),
          _request(std::move(request)), _onDone(std::move(onDone))
    {
        Set(CURLOPT_URL, url ? url->ToString().c_str() : "");
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, MaxRedirects);
        Set(CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(_request.MaxBytes));
        Set(CURLOPT_WRITEFUNCTION, &Receive);
        Set(CURLOPT_WRITEDATA, this);
        if (_request.Body)
        {
            // The size is given apart so that a zero byte does not end the body. libcurl does not
            // copy these bytes; they stay valid because `_request` lives as long as the transfer.
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_request.Body->size()));
            Set(CURLOPT_POSTFIELDS, _request.Body->data());
        }
        SetList(CURLOPT_HTTPHEADER, _request.Headers);
    }

    void Report(CURLcode result) override
    {
        HttpResponse response{.Failure = ToFailure(result)};
        long status = 0;
        curl_easy_getinfo(Handle(), CURLINFO_RESPONSE_CODE, &status);
        curl_easy_getinfo(Handle(), CURLINFO_TOTAL_TIME, &response.Seconds);
        response.Status = static_cast<int>(status);
        if (response.IsAnswered())
            response.Body = std::move(_body);
        else if (response.Failure == HttpFailure::CannotConnect)
            response.Error = "Cannot connect to destination host";
        else if (response.Failure == HttpFailure::TooLarge)
            response.Error = "The answer is larger than " + std::to_string(_request.MaxBytes) + " bytes";
        else
            response.Error = curl_easy_strerror(result);
        // Emptied before the call, so that what the callback holds is freed right after it,
        // however long the transfer lives.
        std::exchange(_onDone, nullptr)(std::move(response));
    }

private:
    static size_t Receive(char* bytes, size_t, size_t count, HttpTransfer* self)
    {
        // With a limit of 10 and 8 bytes held, a piece of 2 is taken and one of 3 ends the
        // transfer.
        if (self->_body.size() + count > self->_request.MaxBytes)
            return CURL_WRITEFUNC_ERROR;
        self->_body.append(bytes, count);
        if (self->_request.OnProgress)
            self->PostProgress();
        return count;
    }

    void PostProgress()
    {
        curl_off_t total = 0;
        curl_easy_getinfo(Handle(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
        // libcurl gives -1 for an unknown length.
        _total = std::max<curl_off_t>(total, 0);
        _received = _body.size();
        // While a call is waiting, newer counts just overwrite the older ones, so many pieces make
        // one call.
        if (_isProgressPosted.exchange(true))
            return;
        Loop::Post([this, self = shared_from_this()] {
            // Cleared before the counts are read: a piece that comes later posts again, so the
            // last count is not lost.
            _isProgressPosted = false;
            if (!IsDisposed())
                _request.OnProgress(_received, _total);
        });
    }

    const HttpRequest _request;
    std::function<void(HttpResponse)> _onDone;
    std::string _body;
    std::atomic<size_t> _received = 0;
    std::atomic<size_t> _total = 0;
    std::atomic<bool> _isProgressPosted = false;
};
}

Disposable Send(HttpRequest request, std::function<void(HttpResponse)> onDone)
{
    std::optional<Url> url = Url::Parse(request.Url);
    if (url && !url->Port)
        url->Port = PortMap::Shared().Find(url->Host);
    const auto transfer = std::make_shared<HttpTransfer>(url, std::move(request), std::move(onDone));
    transfer->Start();
    return Disposable(transfer);
}

Task<HttpResponse> Fetch(HttpRequest request)
{
    const CompletionSource<HttpResponse> done;
    // Lives in the coroutine's frame, so cancelling the task ends the transfer.
    DisposableSlot transfer;
    transfer = Send(std::move(request), [done](HttpResponse response) { done.SetResult(std::move(response)); });
    co_return co_await done.GetTask();
}

Disposable MapDefaultPort(std::string host, int port)
{
    return PortMap::Shared().Add(std::move(host), port);
}
}
