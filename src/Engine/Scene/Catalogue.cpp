#include "Engine/Scene/Catalogue.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Scene/AssetStore.h"

namespace Engine::Catalogue
{
namespace
{
class CountedLoad final : public AssetLoad, public std::enable_shared_from_this<CountedLoad>
{
public:
    CountedLoad(std::string address, std::function<void(AssetLoad&)> onEnded)
        : _address(std::move(address)), _onEnded(std::move(onEnded)),
          _status(AssetStore::Get().Contains(_address) ? Status::Loading : Status::CouldNotStart)
    {
        AssetStore::Get().Hold(_address);
    }
    ~CountedLoad() override { Dispose(); }

    Status GetStatus() const override { return _status; }

    void Wait() override
    {
        if (_isDisposed || _status != Status::Loading)
            return;
        LogSink::Guard([this] { _asset = &AssetStore::Get().Require(_address); });
        _status = _asset ? Status::Loaded : Status::Failed;
        const auto pinned = shared_from_this();
        if (const auto onEnded = std::exchange(_onEnded, nullptr))
            onEnded(*this);
    }

    void Dispose() override
    {
        if (std::exchange(_isDisposed, true))
            return;
        AssetStore::Get().Release(_address);
        _asset = nullptr;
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
}

std::shared_ptr<AssetLoad> Load(const std::string& address, std::function<void(AssetLoad&)> onEnded)
{
    const auto load = std::make_shared<CountedLoad>(address, std::move(onEnded));
    Loop::Post([waiting = std::weak_ptr(load)] {
        if (const auto stillWanted = waiting.lock())
            stillWanted->Wait();
    });
    return load;
}

void* GetAs(const std::string& address, const ValueType& reference)
{
    Object* fitting = AssetFile::Fit(AssetStore::Get().Require(address), reference);
    if (!fitting)
        throw AssetError("expected the asset \"" + address + "\" to be a " + ObjectType::NameOf(*reference.Target));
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
{
    AssetStore::Get().AddFormat(std::move(extension), std::move(read));
}
}
