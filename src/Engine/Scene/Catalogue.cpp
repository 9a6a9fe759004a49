/*
 * Hands out counted loads and ends them on the main loop, while workers only parse. `Load` posts a
 * single `Wait`; `LoadInBackground` appends to `queued`, which `FinishQueued` empties batch by
 * batch in order. Both ways lead to `CountedLoad::Finish`, which asks the `AssetStore` for the
 * asset and calls back once. The remaining functions pass on to the store or register makers and
 * parsers with it.
 */
#include "Engine/Scene/Catalogue.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Scene/AssetStore.h"
#include "Engine/Scene/OpenFileFormat.h"
#include "Engine/Tasks/Waits.h"

#include <deque>

namespace Engine::Catalogue
{
namespace
{
// Its address is held in the store from construction until `Dispose`, whatever the status, so each
// load takes back exactly the one hold it added.
class CountedLoad final : public AssetLoad, public std::enable_shared_from_this<CountedLoad>
{
public:
    CountedLoad(std::string address, std::function<void(AssetLoad&)> onEnded, Status status)
        : _address(std::move(address)), _onEnded(std::move(onEnded)), _status(status)
    {
        AssetStore::Get().Hold(_address);
    }
    ~CountedLoad() override { Dispose(); }

    Status GetStatus() const override { return _status; }

    const std::string& Address() const { return _address; }

    void Wait() override { Finish(nullptr); }

    void Finish(AssetStore::Parsed* parsed)
    {
        // A load can be reached twice, by `Wait` and later by the queue; only the first call does
        // anything.
        if (_isDisposed || _status != Status::Loading)
            return;
        // If `Require` throws, `_asset` stays null and the load counts as failed.
        LogSink::Guard([&] { _asset = &AssetStore::Get().Require(_address, parsed); });
        _status = _asset ? Status::Loaded : Status::Failed;
        // The callback may drop the last pointer to this load, which must outlive the call.
        const auto pinned = shared_from_this();
        if (const auto onEnded = std::exchange(_onEnded, nullptr))
            onEnded(*this);
    }

    void Dispose() override
    {
        // The destructor comes here again after an explicit `Dispose`; a second `Release` would
        // take the hold of another load of the same address.
        if (std::exchange(_isDisposed, true))
            return;
        AssetStore::Get().Release(_address);
        _asset = nullptr;
        // Destroyed at the end of the function, when the load is already in its final state,
        // because freeing what the callback captured may run other code.
        const auto dropped = std::exchange(_onEnded, nullptr);
    }
    bool IsDisposed() const override { return _isDisposed; }

private:
    void* GetAs(const ValueType& reference) const override
    {
        return _asset ? reference.Cast(AssetFile::Fit(*_asset, reference)) : nullptr;
    }

    std::string _address;
    std::function<void(AssetLoad&)> _onEnded;
    Status _status;
    Ref<Object> _asset;
    bool _isDisposed = false;
};

/// In place of a time, so that the same loads take the same frames on every machine.
constexpr size_t BytesPerFrame = 256 << 10;
constexpr size_t FilesPerBatch = 32;

/// The loads in the background that have not ended. While there are any, `FinishQueued` runs.
std::deque<std::weak_ptr<CountedLoad>> queued;
const LoopHook reset(Phase::EndSystems, [] { queued.clear(); });

Task<std::shared_ptr<std::vector<AssetStore::Parsed>>> ParseFirstQueued()
{
    std::vector<std::string> addresses(std::min(queued.size(), FilesPerBatch));
    // A load that was dropped or is already in the store leaves its address empty, which parses to
    // nothing, so the results still match the queue by index.
    for (size_t i = 0; i < addresses.size(); ++i)
        if (const auto load = queued[i].lock(); load && !AssetStore::Get().IsLoaded(load->Address()))
            addresses[i] = load->Address();
    // The worker gets a copy of the addresses and never touches `queued`.
    return RunInBackground([addresses] {
        const auto files = std::make_shared<std::vector<AssetStore::Parsed>>();
        for (const std::string& address : addresses)
            files->push_back(AssetStore::Get().Parse(address));
        return files;
    });
}

Task<> FinishQueued()
{
    co_await EndOfFrame(); // the loads of one frame share a worker
    while (!queued.empty())
    {
        const auto parsing = ParseFirstQueued();
        co_await parsing;
        const auto files = parsing.Result();
        size_t bytes = 0;
        // Loads that are added meanwhile go to the back, so the front still belongs to the file at
        // hand.
        for (AssetStore::Parsed& file : *files)
        {
            // Tested before the file is counted, so one file of any size gets through. With files
            // of 200, 100 and 50 KiB the first two make 300, over the limit of 256, and the third
            // waits for the next frame.
            if (bytes >= BytesPerFrame)
            {
                bytes = 0;
                co_await NextFrame();
            }
            bytes += file.FileSize;
            // An exception from a callback must not end this task: `queued` would stay filled and
            // no later load would start it again.
            if (const auto load = queued.front().lock())
                LogSink::Guard([&] { load->Finish(&file); });
            // Removed only after `Finish`, so a callback that starts another load finds the queue
            // filled and does not start a second `FinishQueued`.
            queued.pop_front();
        }
    }
}
}

std::shared_ptr<AssetLoad> Load(const std::string& address, std::function<void(AssetLoad&)> onEnded)
{
    const auto status = Contains(address) ? AssetLoad::Status::Loading : AssetLoad::Status::CouldNotStart;
    const auto load = std::make_shared<CountedLoad>(address, std::move(onEnded), status);
    // A weak pointer, so that the posted call does not keep alive a load that its owner has
    // dropped.
    Loop::Post([waiting = std::weak_ptr(load)] {
        if (const auto stillWanted = waiting.lock())
            stillWanted->Wait();
    });
    return load;
}

std::shared_ptr<AssetLoad> LoadInBackground(const std::string& address, std::function<void(AssetLoad&)> onEnded)
{
    // It need not wait behind what a worker has yet to read.
    if (AssetStore::Get().IsLoaded(address))
        return Load(address, std::move(onEnded));
    // Starts as `Loading` without asking `Contains`, which could search the disk on the main loop.
    const auto load = std::make_shared<CountedLoad>(address, std::move(onEnded), AssetLoad::Status::Loading);
    queued.push_back(load);
    // A size of one means the queue was empty before, so no `FinishQueued` is at work.
    if (queued.size() == 1)
        FinishQueued();
    return load;
}

void* GetAs(const std::string& address, const ValueType& reference)
{
    Object* fitting = AssetFile::Fit(AssetStore::Get().Require(address), reference);
    if (!fitting)
        throw AssetError("expected the asset \"" + address + "\" to be a " + ObjectType::NameOf(*reference.Target));
    // Pinned only once the type fits; a request for the wrong type does not keep the asset.
    AssetStore::Get().Pin(address);
    return reference.Cast(fitting);
}

bool Contains(const std::string& address)
{
    return AssetStore::Get().Contains(address);
}

std::vector<std::string> Addresses()
{
    return AssetStore::Get().Addresses();
}

void ReleaseUnused()
{
    AssetStore::Get().ReleaseUnused();
}

BuiltIn::BuiltIn(std::string address, std::function<std::unique_ptr<Asset>()> make)
{
    AssetStore::Get().AddBuiltIn(std::move(address), std::move(make));
}

FileFormat::FileFormat(std::string extension, std::function<std::unique_ptr<Asset>(std::string bytes)> read)
    : FileFormat(std::move(extension), [read](std::string bytes) -> Maker {
          // The first step only keeps the bytes, and `read` does all its work in the second. The
          // bytes are moved out, so the maker is good for one call.
          return [read, bytes = std::move(bytes)]() mutable { return read(std::move(bytes)); };
      })
{
}

FileFormat::FileFormat(std::string extension, std::function<Maker(std::string bytes)> parse)
{
    AssetStore::Get().AddFormat(std::move(extension), [parse = std::move(parse)](const std::string& path) {
        std::optional<std::string> bytes = Files::Read(path);
        // `AssetStore::Decode` puts the file's name in front of this text.
        if (!bytes)
            throw std::runtime_error("it cannot be read");
        return parse(std::move(*bytes));
    });
}

OpenFileFormat::OpenFileFormat(std::string extension, Parser parse)
{
    AssetStore::Get().AddFormat(std::move(extension), [parse = std::move(parse)](const std::string& path) {
        // Shared, so that what `parse` returns can keep the file after this call.
        return parse(std::make_shared<OpenFile>(path));
    });
}
}
