/*
 * Looks up materials and colours for the points of the city, with a fallback for a colour that has
 * no entry.
 */
#include "Client/Zones/InteractiveAreaVisualSettings.h"

#include "Engine/Canvas/Sprite.h"
#include "Engine/Rendering/Material.h"

namespace Game
{
DESCRIBE_TYPE(InteractiveAreaVisualSettings, Asset, FIELD(_defaultFallbackMaterial), FIELD(DeliveryStartPointIcon),
              FIELD(DeliveryEndPointIcon), FIELD(HeatingIcon), FIELD(InterestIcon), FIELD(PurchasedGarageIcon),
              FIELD(NotPurchasedGarageIcon), FIELD(_defaultFallbackColor), FIELD(_cylinderMaterials),
              FIELD(_decalMaterials), FIELD(_pillarMaterials), FIELD(_glowMaterials), FIELD(_colors));

void InteractiveAreaVisualSettings::OnLoaded()
{
    // At this moment the fallback is still null, so without a yellow cylinder entry Pick returns
    // null and the fallback stays empty.
    if (!_defaultFallbackMaterial)
        _defaultFallbackMaterial = GetCylinderMaterialByPointColor(PointColor::Yellow);
}

Color InteractiveAreaVisualSettings::GetColorByPointColor(PointColor color) const
{
    const Color* entry = _colors.Find(color);
    return entry ? *entry : _defaultFallbackColor;
}

Ref<Material> InteractiveAreaVisualSettings::Pick(const Materials& materials, PointColor color) const
{
    // Only a missing entry leads to the fallback; an entry that holds a null reference is returned
    // as it is.
    const Ref<Material>* entry = materials.Find(color);
    return entry ? *entry : _defaultFallbackMaterial;
}
}
