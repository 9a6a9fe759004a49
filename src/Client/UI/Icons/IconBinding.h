#pragma once

#include "Client/UI/Icons/IconPreset.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Scene/Catalogue.h"

namespace Game
{
/// Brings the picture of a content record into an image:
///
///     IconBinding::Show(*_icon, content.Money, "soft").AddTo(Disposables());
///
/// The image is emptied at once and gets the picture, if there is one, before the frame is drawn. For one image the
/// latest request wins; disposing the handle cancels a request that is still on its way.
class IconBinding final : public Component
{
    OBJECT_TYPE(IconBinding)

    /// `address` names an `IconPreset` or a sprite.
    [[nodiscard]] static Disposable Show(Image& image, const std::string& address);

    /// The preset of the record with that code or id.
    template <class Table, class Key>
    [[nodiscard]] static Disposable Show(Image& image, const Table& table, const Key& key)
    {
        const auto* record = table.Find(key);
        return Show(image, record ? std::string(record->Preset) : std::string());
    }

    /// Another picture of a preset that has several: `ShowOf(image, address, &BikePreset::LockedBikeSprite)`.
    template <class Preset, class Picture>
    [[nodiscard]] static Disposable ShowOf(Image& image, const std::string& address, Picture Preset::* picture)
    {
        return Request(image, address, [picture](const AssetLoad& load) -> Ref<Sprite> {
            const Ref<Preset> preset = load.Get<Preset>();
            return preset ? std::invoke(picture, *preset) : nullptr;
        });
    }

    /// A picture that is at hand, or none.
    static void Set(Image& image, Ref<Sprite> sprite);

private:
    using Picker = std::function<Ref<Sprite>(const AssetLoad&)>;

    static Disposable Request(Image& image, const std::string& address, Picker pick);

    void OnDestroyed() override { _request.Clear(); }

    DisposableSlot _request;
    DisposableSlot _deadline;
};
}
