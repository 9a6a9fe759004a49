#pragma once

#include "Client/Bike/BikeTest.h"
#include "Client/CameraSystem/WorldCamera.h"
#include "Client/Player/BikePreset.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Engine/Canvas/UiRect.h"
#include "Engine/Input/Input.h"
#include "Engine/Rendering/Camera.h"
#include "Workshop/Yards/OfflineRide.h"

namespace Testing
{
/// A rider on the Wasp at the origin, with the game's camera and controls.
class OfflineRideTest : public BikeTest
{
public:
    OfflineRideTest()
    {
        TheRide.Init({});
        TheRide.ChangeBike(*Catalogue::Get<BikePreset>("bikes/Wasp"));
        RunSeconds(0.5f);
    }

    BikePhysics& Bike() const { return TheRide.Player().Bike().Value()->Physics(); }
    Camera& Eye() const { return *TheRide.GetWorldCamera().GetCamera(); }
    Rect PlaceOf(std::string_view control) const
    {
        return UiRect::Of(*TheRide.Controls().GetSceneObject().FindChild(control)).WorldRect();
    }

    /// What reaches the bike while these keys are held.
    BikeInputSnapshot InputWith(std::initializer_list<Key> keys) const
    {
        Input::Send::ReleaseAll();
        RunFrames();
        for (const Key key : keys)
            Input::Send::Press(key);
        RunFrames(2);
        return Bike().Input();
    }

    BikeInputSnapshot InputWithMouseAt(Vector2 down, Vector2 draggedTo) const
    {
        Input::Send::ReleaseAll();
        RunFrames(3);
        Input::Send::PointerTo(down);
        Input::Send::Press(Key::MouseLeft);
        RunFrames();
        Input::Send::PointerTo(draggedTo);
        RunFrames(2);
        return Bike().Input();
    }

    OfflineRide& TheRide = Instantiate(*Catalogue::Get<OfflineRide>("templates/yard/OfflineRide"));
};
}
