#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Map/ChunkMapView.h"
#include "Client/UI/Map/SimpleMap.h"
#include "Client/UI/Map/SimpleMapItem.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Journeys/Fixture/Journey.h"

using namespace Game;

namespace
{
using SimpleMapJourney = Testing::Journey;

TEST_F(SimpleMapJourney, ShowsItsMarkersOnThePictureOfTheWorldAndOnlyTheLatest)
{
    using Kind = SimpleMapMarkerKind;
    Start();
    SimpleMap& map = Instantiate(*Catalogue::Get<SimpleMap>("templates/map/SimpleMap"));
    map.GetSceneObject().SetParent(&The<WorldUiProvider>().GetSceneObject(), Keep::LocalPlacement);
    UiRect& frame = UiRect::Of(map);
    frame.SetSize({900, 700});

    Disposable shown =
        map.Init({.Radius = 150,
                  .Markers = {{.Kind = Kind::Route, .Points = {{-120, 0, -120}, {-120, 0, 0}, {0, 0, 0}, {0, 0, 150}}},
                              {.Kind = Kind::StuntZone,
                               .Position = {90, 0, -60},
                               .Points = {{50, 0, -100}, {50, 0, -30}, {140, 0, -30}}},
                              {.Kind = Kind::DeliveryStart, .Position = {-120, 0, -120}},
                              {.Kind = Kind::GarageForSale, .Position = {-60, 0, 60}},
                              {.Kind = Kind::DeliveryEnd, .Position = {0, 0, 150}, .Number = 2}}});
    Play("pass 1; expect SimpleMap/'2'; shot markers.png");
    for (const Ref<ChunkMapView>& chunk : map.GetSceneObject().FindAllBelow<ChunkMapView>())
        EXPECT_TRUE(chunk->HasTexture());
    const Rect north = UiRect::Of(*map.GetSceneObject().FindAllBelow<SimpleMapItem>().back()).WorldRect();
    EXPECT_NEAR(north.Center().X, frame.WorldRect().Center().X, 0.5f);
    EXPECT_NEAR(north.Max().Y, frame.WorldRect().Max().Y - 10, 9);

    shown.Dispose();
    shown = map.Init({.Markers = {{.Kind = Kind::Follow}}});
    EXPECT_EQ(map.GetSceneObject().FindAllBelow<SimpleMapItem>().size(), 1);
    shown.Dispose();
}
}
