/*
 * Builds one line of text from the build number, the user id and, inside a world, the camera's
 * view. Initialize and SetCamera each store a value and redraw the whole line, so they may come in
 * either order. While a camera is set, a watch on its view redraws the line too.
 */
#include "Client/DebugWindow/DebugCornerInfo.h"

#include "Client/CameraSystem/WorldCamera.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/Build/BuildInfo.h"

namespace Game
{
DESCRIBE_TYPE(DebugCornerInfo, Component, FIELD(_infoText), FIELD(_activeCheatsText));

namespace
{
/// Such as "Bike 1".
std::string ViewOf(const WorldCamera& camera)
{
    // Presets count from 0 in the code but from 1 on the screen.
    return Format("{0} {1}", EnumText(camera.CurrentMode()), camera.ActivePresetsCollection().ActivePresetIndex + 1);
}
}

void DebugCornerInfo::Initialize(std::string userId)
{
    _userId = std::move(userId);
    UpdateText();
}

void DebugCornerInfo::SetVisible(bool isVisible) const
{
    _infoText->SetEnabled(isVisible);
    _activeCheatsText->SetEnabled(isVisible);
}

void DebugCornerInfo::SetCamera(Ref<WorldCamera> camera)
{
    _camera = camera;
    const auto readView = [camera] { return camera ? ViewOf(*camera) : std::string(); };
    // The slot holds one watch, so a former camera no longer redraws the line.
    _cameraWatch = camera ? Streams::Watch(readView).Subscribe([this] { UpdateText(); }) : Disposable();
    UpdateText();
}

void DebugCornerInfo::UpdateText() const
{
    const VarnholtBuildInfo* build = VarnholtBuildInfo::Instance();
    std::string text =
        Format("Build: <size=23>{0}</size>; UserId: <size=23>{1}</size>;", build ? build->BuildNumber : "-", _userId);
    if (_camera)
        text += " Camera: " + ViewOf(*_camera) + ";";
    _infoText->SetText(text);
}
}
