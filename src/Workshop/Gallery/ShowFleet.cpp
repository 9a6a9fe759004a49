/*
 * Lays out copies of one switched-off ShowBike in centred rows and gives each its bike, rider,
 * starting second and, if asked, its stunt. It does all this once, at the start; from then on each
 * copy runs by itself.
 */
#include "Client/Player/Character/PlayerCharacterSkin.h"
#include "Engine/Scene/Instantiate.h"
#include "WebContent/Content.h"
#include "Workshop/Gallery/ShowBike.h"

namespace Game
{
/// Shows every bike of the game data, or one for each of its stunts, in rows around the own place.
class ShowFleet final : public Component
{
    OBJECT_TYPE(ShowFleet)

private:
    void OnStarted() override
    {
        const auto content = Content::LoadShipped();
        const int count = static_cast<int>(_areStuntsShown ? content->Stunts.size() : content->Bikes.size());
        // Rounded up: 10 bikes in 3 rows need 4 columns, and the rows hold 4, 4 and 2.
        const int columns = (count + _rows - 1) / _rows;
        for (int i = 0; i < count; ++i)
        {
            // The copy is made active, and its fields are filled in the same pass because ShowBike
            // reads them when it starts.
            ShowBike& shown = Instantiate(*_stage, {.Parent = &GetSceneObject(), .IsActive = true});
            const int row = i / columns;
            const int inRow = std::min(columns, count - row * columns);
            // Counted from the middle of its own row: a row of 4 runs from -1.5 to 1.5, and a last
            // row of 2 from -0.5 to 0.5.
            const float across = static_cast<float>(i % columns) - static_cast<float>(inRow - 1) / 2;
            Transform& place = shown.GetTransform();
            place.SetLocalPosition(place.LocalPosition() + Vector3{across * _width / static_cast<float>(columns - 1),
                                                                   static_cast<float>(row) * -_rowHeight, 0});

            // Bikes and riders start again from the first when there are more places than of them.
            shown.Choose(*content, content->Bikes.begin()[i % content->Bikes.size()]);
            shown.RiderSkin = _riders[i % _riders.size()];
            // May exceed the ride, as ShowBike wraps it: in 16 seconds, the first three start at
            // 0, 11 and 6.
            shown.Seconds = static_cast<float>(i) * SecondsBetween;
            if (_areStuntsShown)
                shown.Stunt = content->Stunts.begin()[i].Code;
        }
    }

    /// Neighbours are far apart in their ride.
    static constexpr float SecondsBetween = 11;

    /// Switched off; it is copied for each.
    Ref<ShowBike> _stage;
    std::vector<Ref<PlayerCharacterSkin>> _riders;
    bool _areStuntsShown = false;
    int _rows = 1;
    float _width = 0;
    float _rowHeight = 0;
};
DESCRIBE_TYPE(ShowFleet, Component, FIELD(_stage), FIELD(_riders), FIELD(_areStuntsShown), FIELD(_rows), FIELD(_width),
              FIELD(_rowHeight));
}
