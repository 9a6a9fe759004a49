#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Scene/Asset.h"

namespace Engine
{
/// One counted use of an asset. Disposing it, or dropping the last pointer to it, drops the callback and releases the
/// asset, also before it has arrived: `Disposable(load).AddTo(group)`.
class AssetLoad : public Disposable::Target
{
public:
    enum class Status
    {
        CouldNotStart, ///< the catalogue has no such address; the callback is never called
        Loading,
        Loaded,
        Failed, ///< ended without an asset; the reason was logged
    };

    virtual Status GetStatus() const = 0;
    /// Blocks until the load has ended and its callback has run.
    virtual void Wait() = 0;

    /// The asset, or a component on a template's root. None unless it is loaded and is a `T`.
    template <class T>
    Ref<T> Get() const
    {
        return static_cast<T*>(GetAs(TypeOf<Ref<T>>));
    }

private:
    virtual void* GetAs(const ValueType& reference) const = 0;
};

/// All assets by address: the path of a file below assets/ without its extension, such as "materials/Asphalt".
/// A template is a `SceneObject` outside any scene. An asset loaded twice is one object. See docs/assets.md.
namespace Catalogue
{
/// Loads on the next frame and then calls `onEnded`, whether there is an asset or not.
[[nodiscard]] std::shared_ptr<AssetLoad> Load(const std::string& address,
                                              std::function<void(AssetLoad&)> onEnded = nullptr);

/// Loads without holding up the game: a worker finds, reads and parses the file, so a missing one ends as `Failed`.
/// Each frame takes in only so much of what has arrived. Loads end in the order they began.
[[nodiscard]] std::shared_ptr<AssetLoad> LoadInBackground(const std::string& address,
                                                          std::function<void(AssetLoad&)> onEnded = nullptr);

void* GetAs(const std::string& address, const ValueType& reference);

/// Loads at once and keeps the asset for the rest of the run. Throws `AssetError`.
template <class T>
Ref<T> Get(const std::string& address)
{
    return static_cast<T*>(GetAs(address, TypeOf<Ref<T>>));
}

bool Contains(const std::string& address);
/// All addresses in alphabetical order, those of scenes too.
std::vector<std::string> Addresses();

/// Frees the assets that no load holds and that no described field of a scene or of a held asset refers to.
void ReleaseUnused();

/// Offers an asset made by code, as a constant in a .cpp file: `const Catalogue::BuiltIn box("builtin/Box", MakeBox);`
struct BuiltIn
{
    BuiltIn(std::string address, std::function<std::unique_ptr<Asset>()> make);
};

/// Reads the files of one extension, such as ".png", as a constant in a .cpp file.
/// `read` throws if the bytes are no such file.
struct FileFormat
{
    using Maker = std::function<std::unique_ptr<Asset>()>;

    FileFormat(std::string extension, std::function<std::unique_ptr<Asset>(std::string bytes)> read);
    /// Reads in two steps: `parse` may run on a worker and so touches no object; what it returns runs once, on the main
    /// loop.
    FileFormat(std::string extension, std::function<Maker(std::string bytes)> parse);
};
}
}
