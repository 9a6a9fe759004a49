// The step that takes a picture of the city itself, without the interface: "tools/make_pictures" uses it.

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Rendering/Visuals/Visual.h"
#include "Engine/Scene/Scene.h"
#include "Workshop/Script/RideVerbs.h"
#include "Workshop/Script/ScriptPlayer.h"

namespace Game
{
namespace
{
constexpr float UsualFieldOfView = 40;

Vector3 TakeOffset(StepText& text, std::string_view word)
{
    if (!text.TakeIf(word))
        throw std::invalid_argument("expected \"photo FILE from X Y Z to X Y Z\"");
    const float x = text.TakeNumber();
    const float y = text.TakeNumber();
    return {x, y, text.TakeNumber()};
}

/// What the game puts into the city to show what there is to do.
bool IsMark(const SceneObject& object)
{
    if (object.FindAbove<PlayerBikeSkin>())
        return false;
    const SceneObject* above = &object;
    while (above && above->Layer() != Layers::Named("Effects"))
        above = above->Parent();
    return above != nullptr;
}

void TakePhoto(const std::string& file, Vector3 from, Vector3 to)
{
    std::vector<Ref<Component>> hidden;
    for (Canvas* canvas : Canvas::Running())
        if (canvas->Space() == CanvasSpace::Screen || IsMark(canvas->GetSceneObject()))
            hidden.push_back(canvas);
    for (const Ref<Visual>& visual : Scene::FindAllAnywhere<Visual>())
        // What stands still is paint on the ground, or a gate.
        if (visual->IsEnabled() && !visual->GetSceneObject().IsStatic() && IsMark(visual->GetSceneObject()))
            hidden.push_back(visual);
    for (const Ref<Component>& component : hidden)
        component->SetEnabled(false);

    Camera& camera = *Camera::Main();
    Transform& place = camera.GetTransform();
    const Vector3 position = place.Position();
    const Quaternion rotation = place.Rotation();
    const float fieldOfView = std::exchange(camera.FieldOfView, UsualFieldOfView);
    const Ref<Transform> subject = std::exchange(camera.Subject, nullptr);
    const Transform& bike = OwnBike().Rigidbody().GetTransform();
    const Quaternion heading = Quaternion::LookRotation(bike.Forward().WithY(0));
    place.SetPose(bike.Position() + heading * from, Quaternion::LookRotation(heading * (to - from)));
    Renderer::SavePicture(file);

    place.SetPose(position, rotation);
    camera.FieldOfView = fieldOfView;
    camera.Subject = subject;
    for (const Ref<Component>& component : hidden)
        component->SetEnabled(true);
}

/// Metres to the right of the own bike, above it and ahead of it.
const Verb photo("photo", [](StepText& text) -> Verb::Action {
    const std::string file = text.TakeWord();
    const Vector3 from = TakeOffset(text, "from");
    const Vector3 to = TakeOffset(text, "to");
    return [=](ScriptPlayer& player) { TakePhoto(player.PathOf(file), from, to); };
});
}
}
