#pragma once

#include "Engine/Rendering/Presentation.h"

#include <memory>
#include <string>

namespace Engine
{
class Texture;

/// Draws the running cameras and the overlays. It needs a current graphics context for as long as it lives, and at
/// most one lives. Nothing else needs it: without a renderer the game runs the same and nothing is drawn.
class Renderer
{
public:
    Renderer();
    ~Renderer();

    /// The screen as it would be drawn now, by default at the best quality. Where there is no renderer it sets one up
    /// without a display, which lasts until `Loop::Reset`. Throws `std::runtime_error` if the machine cannot draw.
    static std::unique_ptr<Texture> TakePicture(const PictureQuality& quality = {});
    /// Writes the screen, as `TakePicture` gives it, into a PNG file.
    static void SavePicture(const std::string& path);

    /// Draws into the context's window, or into a buffer of its own if the context has none. Optionally calls
    /// `beforeScreen` once the shadows are drawn, and before the window, which may still hold the last picture.
    void Draw(const PictureQuality& quality, const std::function<void()>& beforeScreen = nullptr);
    /// Call it before the picture is shown. In a quality that draws the scene elsewhere, `Draw` leaves it to this to
    /// copy the scene to the screen and to lay the overlays over it, because a software device makes the caller wait
    /// for the scene there. The next `Draw` does it otherwise.
    void Complete();
    /// Whether the device is done with all that it was given. Waits for it, but no longer than that.
    bool IsDoneWithin(float seconds) const;
    /// Whether the processor stands in for a graphics card.
    bool IsSoftware() const;

private:
    class Device;

    std::unique_ptr<Device> _device;
};
}
