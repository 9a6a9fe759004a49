#include "Client/UI/Badges/MarkerViews.h"

#include "Client/Markers/BikeMarkerHandlers.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "WebContent/Content.h"

#include <algorithm>

namespace Game
{
DESCRIBE_DERIVED(MarkerView, Component, FIELD(_visibleTween), FIELD(_notVisibleTween));
DESCRIBE_TYPE(BikeSlotMarkerView, MarkerView);
DESCRIBE_TYPE(BikeMarkerView, MarkerView);
DESCRIBE_TYPE(GarageMainMarkerView, MarkerView);

namespace
{
const ClientServices& Client()
{
    return ClientDependenciesAsset::Instance();
}

BikesSlotsMarkerHandler& Slots()
{
    return Client().MarkerSystem->GetHandler<BikesSlotsMarkerHandler>();
}

bool HasSlotsNotification(int bikeId)
{
    return std::ranges::any_of(Client().Content->BikeSlots, [bikeId](const auto& slot) {
        return Slots().HasNotification({bikeId, std::string(slot.Code)});
    });
}
}

void MarkerView::FollowMarkers()
{
    Slots()
        .Changed()
        .StartWith()
        .Map([this] { return HasNotification(); })
        .SkipRepeats()
        .Subscribe([this](bool isNew) { RestartEither(isNew, _visibleTween, _notVisibleTween); })
        .AddTo(Disposables());
}

void MarkerView::FollowMarkersAfterTutorial()
{
    Client().Tutorial->UnblockOnStep(TutorialIndex::Nitro).Subscribe([this] { FollowMarkers(); }).AddTo(Disposables());
}

void BikeSlotMarkerView::DropMarker() const
{
    Slots().DropNotification({InputParams().BikeId, InputParams().SlotCode});
}

bool BikeSlotMarkerView::HasNotification() const
{
    return Slots().HasNotification({InputParams().BikeId, InputParams().SlotCode});
}

bool BikeMarkerView::HasNotification() const
{
    return HasSlotsNotification(InputParams().BikeId);
}

bool GarageMainMarkerView::HasNotification() const
{
    return std::ranges::any_of(Client().Content->Bikes, [](const auto& bike) { return HasSlotsNotification(bike.Id); });
}
}
