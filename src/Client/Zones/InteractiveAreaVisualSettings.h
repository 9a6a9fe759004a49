#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Engine
{
class Material;
class Sprite;
}

namespace Game
{
enum class PointColor
{
    Yellow,
    YellowGlow,
    Green,
    Blue,
    Pink,
    Pale,
    Gray,
};
DESCRIBE_ENUM(PointColor, Yellow, YellowGlow, Green, Blue, Pink, Pale, Gray)

/// The looks of the points in the city that a rider can ride into, by their colour.
class InteractiveAreaVisualSettings final : public Asset
{
    OBJECT_TYPE(InteractiveAreaVisualSettings)

    /// Without a fallback material of its own it takes the yellow cylinder's.
    void OnLoaded();

    // Each gives the fallback for a colour without an entry.
    Ref<Material> GetCylinderMaterialByPointColor(PointColor color) const { return Pick(_cylinderMaterials, color); }
    Ref<Material> GetDecalMaterialByPointColor(PointColor color) const { return Pick(_decalMaterials, color); }
    Ref<Material> GetPillarMaterialByPointColor(PointColor color) const { return Pick(_pillarMaterials, color); }
    Ref<Material> GetGlowMaterialByPointColor(PointColor color) const { return Pick(_glowMaterials, color); }
    Color GetColorByPointColor(PointColor color) const;

    Ref<Sprite> DeliveryStartPointIcon;
    Ref<Sprite> DeliveryEndPointIcon;
    Ref<Sprite> HeatingIcon;
    Ref<Sprite> InterestIcon;
    Ref<Sprite> PurchasedGarageIcon;
    Ref<Sprite> NotPurchasedGarageIcon;

private:
    using Materials = OrderedMap<PointColor, Ref<Material>>;

    Ref<Material> Pick(const Materials& materials, PointColor color) const;

    Ref<Material> _defaultFallbackMaterial;
    /// Brighter than a screen can show, so that a missing entry stands out.
    Color _defaultFallbackColor{2.864654f, 2.747762f, 0, 1};
    Materials _cylinderMaterials;
    Materials _decalMaterials;
    Materials _pillarMaterials;
    Materials _glowMaterials;
    OrderedMap<PointColor, Color> _colors;
};
}
