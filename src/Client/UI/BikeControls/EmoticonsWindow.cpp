/*
 * Fills the emoticon picker and reports picks by address. The window asks the user's emoticons
 * about each item, hands the answer to the item and forwards its clicks into one command.
 */
#include "Client/UI/BikeControls/EmoticonsWindow.h"

#include "Engine/Canvas/Image.h"
#include "Runtime/AssetLoadExtensions.h"
#include "Shared/User/Parts/UserEmoticons.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(EmoticonListItem, Component, FIELD(_icon), FIELD(_button), FIELD(_emoticonAddress),
              FIELD(_visibleEmoticonTween), FIELD(_notVisibleEmoticonTween));
DESCRIBE_TYPE(EmoticonsWindow, Window, FIELD(_emoticonSegments));

void EmoticonListItem::Init()
{
    // Starts out as unavailable, since an item may carry the look of an earlier use; a locked one
    // stops here and never loads its picture.
    RestartEither(false, _visibleEmoticonTween, _notVisibleEmoticonTween);
    if (!InputParams().IsAvailable)
        return;
    AssetLoadExtensions::Subscribe<Sprite>(_emoticonAddress, [this](Ref<Sprite> picture) {
        _icon->SetSprite(picture);
        // The look changes only after the sprite is set, so the item does not light up without its
        // picture.
        RestartEither(true, _visibleEmoticonTween, _notVisibleEmoticonTween);
    }).AddTo(Disposables());
}

Observable<> EmoticonListItem::OnClick() const
{
    // Availability is checked at each click, and a click counts even while the picture is still
    // loading.
    return _button->Clicked().Filter([this] { return InputParams().IsAvailable; });
}

void EmoticonsWindow::Init()
{
    for (const Ref<EmoticonListItem>& item : _emoticonSegments)
    {
        item->Init({Client().User->Emoticons().IsAvailable(item->EmoticonAddress())}).AddTo(Disposables());
        item->OnClick()
            .Subscribe([this, item] { _onEmoticonClick.Execute(item->EmoticonAddress()); })
            .AddTo(Disposables());
    }
}
}
