#pragma once

#include "Client/UI/Windows/TypedWindow.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Image;
}

namespace Game
{
struct EmoticonListItemParams
{
    bool IsAvailable = false;
};

/// One emoticon of the picker. It looks unavailable until its picture is there.
class EmoticonListItem final : public InitializableComponent<EmoticonListItemParams>
{
    GAME_COMPONENT(EmoticonListItem, EmoticonListItemParams)

    /// The address of its picture, which also stands for the emoticon itself.
    const std::string& EmoticonAddress() const { return _emoticonAddress; }
    /// Fires only while it is available.
    Observable<> OnClick() const;

private:
    void Init() override;

    Ref<Image> _icon;
    Ref<Button> _button;
    std::string _emoticonAddress;
    Ref<TweenAnimation> _visibleEmoticonTween;
    Ref<TweenAnimation> _notVisibleEmoticonTween;
};

class EmoticonsWindow final : public TypedWindow<EmoticonsWindow>
{
    OBJECT_TYPE(EmoticonsWindow)

    WindowTypes WindowType() const override { return WindowTypes::CityWindow; }
    /// The player rides on while choosing.
    bool IsModal() const override { return false; }
    bool IsFullScreen() const override { return false; }

    /// The address of the one that was picked.
    Observable<std::string> OnEmoticonClick() const { return ForThisShowing<std::string>(_onEmoticonClick); }

private:
    void Init() override;

    std::vector<Ref<EmoticonListItem>> _emoticonSegments;

    ReactiveCommand<std::string> _onEmoticonClick;
};
}
