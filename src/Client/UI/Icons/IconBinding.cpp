#include "Client/UI/Icons/IconBinding.h"

#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/Extensions/SceneObjectExtensions.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_TYPE(IconBinding, Component);

namespace
{
void Draw(Image& image, Ref<Sprite> sprite)
{
    image.SetSprite(sprite);
    image.SetEnabled(static_cast<bool>(sprite)); // without a sprite it would be a box
}
}

Disposable IconBinding::Show(Image& image, const std::string& address)
{
    return Request(image, address, [](const AssetLoad& load) {
        const Ref<IconPreset> preset = load.Get<IconPreset>();
        return preset ? preset->Icon() : load.Get<Sprite>();
    });
}

void IconBinding::Set(Image& image, Ref<Sprite> sprite)
{
    if (IconBinding* binding = image.GetSceneObject().Find<IconBinding>())
        binding->_request.Clear();
    Draw(image, sprite);
}

Disposable IconBinding::Request(Image& image, const std::string& address, Picker pick)
{
    Set(image, nullptr);
    if (address.empty())
        return {};

    const auto load = Catalogue::Load(address, [target = Ref(&image), pick = std::move(pick)](AssetLoad& ended) {
        if (target)
            Draw(*target, pick(ended));
    });
    if (load->GetStatus() == AssetLoad::Status::CouldNotStart)
        Log::Error("There is no icon at the address " + address, &image);

    IconBinding& binding = GetOrAddComponent<IconBinding>(image.GetSceneObject());
    binding._request = Disposable(load);
    // Left to itself it would arrive in the next frame, and the icons of a list would flicker as its rows are recycled.
    binding._deadline = Streams::Every(Phase::EndOfFrame).First().Subscribe([load] { load->Wait(); });
    return Disposable(load);
}
}
