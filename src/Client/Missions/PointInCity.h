#pragma once

#include "Client/Missions/ICityPoint.h"
#include "Client/Zones/InteractiveAreaVisualSettings.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Image;
class MeshVisual;
class SphereCollider;
}

namespace Game
{
class BikeStopDetector;
class PlayerBike;
class TweenAnimation;

/// A place to ride into: a ring of light on the road, a pillar, a glow and a sign over a trigger. Derive from
/// `PointInCity<Record>`, describe the class with `PointInCityBase` as its base, and start its template from
/// "templates/missions/Point", whose parts it finds by their names.
class PointInCityBase : public InitializableComponentBase, public ICityPoint
{
    RECORD(PointInCityBase)

    /// Metres. It sizes the trigger and the ring.
    float Radius() const { return _radius; }
    void SetRadius(float radius);

    /// True gives the look of a point that cannot be used now, because another mission runs.
    virtual void ChangeStatePoint(bool isActiveMission);
    PointColor CurrentColor() const { return _pointColor; }

    // They tell of the own bike, unless it has crashed; only in a class whose `Init` calls the one here.
    Observable<Ref<PlayerBike>> OnBikeStopped() const;
    Observable<Ref<PlayerBike>> OnBikeExit() const;

    /// Finds the parts that the template does not name. A class with its own `OnLoaded` calls this one.
    void OnLoaded();

protected:
    /// Starts the stop detector.
    void Init() override;
    /// An override calls this one.
    void OnCreated() override;

    /// Gives every part the materials of the present colour.
    virtual void UpdateVisual();
    virtual void UpdateCylinder();
    /// The template's icon stays, unless an override calls `SetIcon`.
    virtual void UpdateIcon() {}
    void SetIcon(Ref<Sprite> icon);
    /// Counts from the next `UpdateVisual`.
    void SetColor(PointColor color) { _pointColor = color; }

    const InteractiveAreaVisualSettings& VisualSettings() const;
    Ref<TweenAnimation> DecalVisibleWithoutCylinderTween() const { return _decalVisibleWithoutCylinderTween; }

private:
    /// None: "settings/InteractiveAreaVisualSettings".
    Ref<InteractiveAreaVisualSettings> _visualSettings;
    PointColor _pointColor = PointColor::Yellow;
    PointColor _activeColor = PointColor::Yellow;
    PointColor _notActiveColor = PointColor::Gray;
    bool _isCylinderVisible = true;
    float _radius = 2.5f;

    // Each may be none.
    Ref<MeshVisual> _cylinder;
    Ref<MeshVisual> _decal;
    Ref<MeshVisual> _pillar;
    Ref<MeshVisual> _glow;
    Ref<Image> _sign;
    Ref<Image> _icon;
    Ref<TweenAnimation> _cylinderVisibleTween;
    Ref<TweenAnimation> _cylinderNotVisibleTween;
    Ref<TweenAnimation> _decalVisibleWithoutCylinderTween;
    Ref<TweenAnimation> _yellowStateTween;
    Ref<TweenAnimation> _grayStateTween;

    Ref<SphereCollider> _collider;
    Ref<BikeStopDetector> _stopDetector;
};

template <class Record = Unit>
using PointInCity = WithParams<PointInCityBase, Record>;
}
