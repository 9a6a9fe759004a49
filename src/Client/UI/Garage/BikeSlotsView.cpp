/*
 * Shows a bike's slots as a row of pooled views, one for each model that BikeSlotModel::AllOf
 * gives. Each view redraws its level whenever the user's bikes or nitro change. A click travels up
 * as the slot's code and selects nothing by itself: the owner of the row answers with
 * SetSelectSlot, which updates every view.
 */
#include "Client/UI/Garage/BikeSlotsView.h"

#include "Client/UI/Badges/MarkerViews.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Slider.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserNitro.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(BikeSlotView, Component, FIELD(_slotButton), FIELD(_slotIconImage), FIELD(_slotTitleText),
              FIELD(_slotLevelText), FIELD(_levelBar), FIELD(_maxLevelAnchor), FIELD(_markerView), FIELD(_selected),
              FIELD(_notSelected));
DESCRIBE_TYPE(BikeSlotsView, Component, FIELD(_slotViewTemplate));

void BikeSlotView::Init()
{
    const Content& content = *Client().Content;
    IconBinding::Show(*_slotIconImage, content.BikeSlots, Model().SlotCode()).AddTo(Disposables());
    TextLabelExtensions::Localize(_slotTitleText, &content, Model().TitlePhrase()).AddTo(Disposables());
    _markerView->Init({Model().BikeId(), Model().SlotCode()}).AddTo(Disposables());
    // A view from the pool may still look selected from its last use.
    SetSelected(false);
    const User& user = *Client().User;
    // Both sources are merged because the slot may be nitro or an ordinary one. StartWith adds a
    // first event, so the level is drawn at once.
    user.Bikes()
        .Updated()
        .Merge(user.Nitro().Updated())
        .StartWith()
        .Subscribe([this] { Refresh(); })
        .AddTo(Disposables());
}

void BikeSlotView::Refresh() const
{
    const int level = Model().Level();
    const int maxLevel = Model().MaxLevel();
    _slotLevelText->SetText(std::to_string(level));
    // Level 3 of 5 fills 0.6 of the bar; without the casts, integer division would give 0.
    _levelBar->SetValue(static_cast<float>(level) / static_cast<float>(maxLevel));
    _maxLevelAnchor->SetActive(level == maxLevel);
}

Observable<> BikeSlotView::Clicked() const
{
    return _slotButton->Clicked();
}

void BikeSlotView::SetSelected(bool isSelected) const
{
    RestartEither(isSelected, _selected, _notSelected);
    // Once the player has selected the slot, its marker has served its purpose.
    if (isSelected)
        _markerView->DropMarker();
}

void BikeSlotsView::Init()
{
    // Ends what an earlier Init set up, slot views included. It has to come first, because the new
    // views are added to the same group.
    Disposables().Clear();
    AtDispose([this] { _slotViews.clear(); });
    for (const BikeSlotModel& model : BikeSlotModel::AllOf(Client().User, *Client().Content, InputParams().BikeId))
    {
        BikeSlotView& view = Client().TemplatePool->Get(_slotViewTemplate, model, &GetSceneObject());
        // The code is copied, since the model lives only as long as the loop. The subscription
        // belongs to the view, so it ends when the view's use does.
        view.Clicked().Subscribe([this, code = model.SlotCode()] { _clicked.Execute(code); }).AddTo(view.Disposables());
        _slotViews.push_back(&view.AddTo(Disposables()));
    }
}

Ref<BikeSlotView> BikeSlotsView::GetSlotView(std::string_view slotCode) const
{
    for (const Ref<BikeSlotView>& view : _slotViews)
        if (view->Model().SlotCode() == slotCode)
            return view;
    return nullptr;
}

void BikeSlotsView::SetSelectSlot(std::string_view slotCode) const
{
    // Views that do not match are deselected in the same pass, so a code that is not in the row
    // leaves none selected.
    for (const Ref<BikeSlotView>& view : _slotViews)
        view->SetSelected(view->Model().SlotCode() == slotCode);
}
}
