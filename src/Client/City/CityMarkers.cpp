/*
 * Describes the markers' fields and turns delivery buildings and collectables from scene
 * components into plain records. The records hold positions instead of references to transforms,
 * so they are a snapshot: a door that is moved or switched off later shows only in a new call of
 * `GetData`. Doors pass through `ConvertPoints`, which `Validate` uses too, so both agree on which
 * of them count.
 */
#include "Client/City/CityMarkers.h"

#include "Engine/Scene/SceneObject.h"
#include "Runtime/Extensions/FlagExtensions.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_TYPE(DeliveryMissionBuilding, Component, FIELD(_startPoints), FIELD(_endPoints), FIELD(_startPackageTypes),
              FIELD(_endPackageTypes), FIELD(_allowedAmount));
DESCRIBE_TYPE(FollowMissionMarker, Component, FIELD(_radius));
DESCRIBE_TYPE(CollectableMarker, Component, FIELD(_bonusType), FIELD(_visualType), FIELD(_bonusCode), FIELD(_bonusId));
DESCRIBE_TYPE(GarageBuilding, Component, FIELD(_entryInGaragePoint), FIELD(_code));
DESCRIBE_TYPE(BuildView, Component, FIELD(LeftEdgeWall), FIELD(RightEdgeWall));
DESCRIBE_TYPE(LODElement, Component, FIELD(LOD));
// Has no fields: its presence on an object is all it tells.
DESCRIBE_TYPE(CombineRoadView, Component);
DESCRIBE_TYPE(ScreenshotMaterialContent, Component, FIELD(Content), FIELD(AreChildrenIncluded));
DESCRIBE_TYPE(TemplateRootTag, Component, FIELD(AssetPath));
DESCRIBE_TYPE(CityMissionsData, Asset, FIELD(MissionBuildings));

std::vector<Vector3> DeliveryMissionBuilding::ConvertPoints(std::span<const Ref<Transform>> transforms) const
{
    // Keeps the order of the input but leaves no gaps, so an index here need not match one in the
    // source list. Of three references, one missing and one inactive, a single point remains.
    std::vector<Vector3> points;
    for (const Ref<Transform>& transform : transforms)
    {
        // The null test comes first because the next one dereferences the transform. A missing
        // door is logged and the others still count.
        if (!transform)
            Log::Error("'" + GetSceneObject().Path() + "' has invalid reference to mission point.");
        else if (transform->GetSceneObject().IsActiveInScene())
            points.push_back(transform->Position());
    }
    return points;
}

DeliveryMissionBuildingData DeliveryMissionBuilding::GetData() const
{
    // A building without active doors gives empty lists here and no error; `Validate` is the way
    // to ask beforehand.
    return {.Name = FlagsText(_startPackageTypes),
            .StartPoints = ConvertPoints(_startPoints),
            .EndPoints = ConvertPoints(_endPoints),
            .StartPackageTypes = _startPackageTypes,
            .EndPackageTypes = _endPackageTypes,
            .AllowedAmount = _allowedAmount};
}

CollectableData CollectableMarker::GetData() const
{
    // Filled by position, so the order must follow the members of `CollectableData`.
    return {GetTransform().Position(), _bonusType, _visualType, _bonusCode, _bonusId};
}
}
