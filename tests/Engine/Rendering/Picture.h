#pragma once

#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Rendering/Texture.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"

#include <gmock/gmock.h>

namespace Engine
{
inline void PrintTo(Color color, std::ostream* out)
{
    *out << color.ToHex();
}
}

namespace Testing
{
/// A screenshot that is judged by the mean colours of regions, which hold on every driver where single pixels do not.
/// Take it on a small `Screen`: the processor may have to draw it.
class Picture
{
public:
    static Picture OfScreen() { return Picture(); }

    /// A template alone on black, seen from `eye` looking along z.
    static Picture OfTemplate(const std::string& address, Engine::Vector3 eye)
    {
        using namespace Engine;
        SceneObject& stage = SceneObject::Create("Stage");
        Instantiate(*Catalogue::Get<SceneObject>(address), {.Parent = &stage});
        Camera& camera = SceneObject::Create("Camera", &stage).AddComponent<Camera>();
        camera.GetTransform().SetPosition(eye);
        camera.Background = Color::Black;
        Picture picture;
        stage.DestroyImmediate();
        return picture;
    }

    /// In screen pixels, such as the `WorldRect` of an interface element.
    Engine::Color MeanIn(Engine::Rect region) const
    {
        using Engine::Math::RoundToInt;
        Engine::Color sum = Engine::Color::Clear;
        int count = 0;
        for (int y = RoundToInt(region.Y); y < RoundToInt(region.Max().Y); ++y)
            for (int x = RoundToInt(region.X); x < RoundToInt(region.Max().X); ++x, ++count)
                sum = sum + _pixels->GetPixel(x, y);
        return sum * (1.0f / count);
    }
    Engine::Color Around(Engine::Vector2 pixel) const { return MeanIn({pixel.X - 2, pixel.Y - 2, 4, 4}); }
    /// Where the main camera sees a point of the world.
    Engine::Color At(Engine::Vector3 world) const { return Around(Engine::Camera::Main()->WorldToScreen(world).XY()); }

    const Engine::Texture& Pixels() const { return *_pixels; }

private:
    std::unique_ptr<Engine::Texture> _pixels = Engine::Renderer::TakePicture();
};

/// EXPECT_THAT(picture.At(lamp), LooksLike(Color::Red))
MATCHER_P(LooksLike, color, "")
{
    const Engine::Color off = arg - color;
    return std::abs(off.R) < 0.06f && std::abs(off.G) < 0.06f && std::abs(off.B) < 0.06f;
}
}
