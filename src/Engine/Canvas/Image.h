#pragma once

#include "Engine/Canvas/Graphic.h"
#include "Engine/Canvas/Sprite.h"

namespace Engine
{
/// How an image appears as its fill amount goes from 0 to 1.
enum class ImageFill
{
    None,
    Rightwards,
    Leftwards,
    Upwards,
    Downwards,
    Clockwise,
    Anticlockwise,
};
DESCRIBE_ENUM(ImageFill, None, Rightwards, Leftwards, Upwards, Downwards, Clockwise, Anticlockwise)

/// Two colours that multiply an image's own from one side to the other.
struct ImageGradient
{
    RECORD(ImageGradient)

    bool operator==(const ImageGradient&) const = default;

    Color From;
    Color To;
    /// Where it runs to, in degrees clockwise from up.
    float Angle = 180;
};

/// A line just inside the edge.
struct ImageOutline
{
    RECORD(ImageOutline)

    bool operator==(const ImageOutline&) const = default;

    float Width = 0;
    Engine::Color Color;
};

/// A blurred copy behind the shape; in a light colour and without offset it is a glow.
struct ImageShadow
{
    RECORD(ImageShadow)

    bool operator==(const ImageShadow&) const = default;

    Engine::Color Color{0, 0, 0, 0.45f};
    Vector2 Offset{0, -6};
    /// How far it reaches beyond the edge.
    float Blur = 18;
};

/// A sprite, or without one a box with smooth round corners. Outline and shadow belong to the box, and fade
/// with the alpha of its colour.
class Image : public Graphic
{
    OBJECT_TYPE(Image)

    Ref<Sprite> GetSprite() const { return _sprite; }
    void SetSprite(Ref<Sprite> sprite);

    /// Half the shorter side or more gives a circle or a pill.
    void SetCornerRadius(float radius) { Change(_cornerRadius, radius); }
    float FillAmount() const { return _fillAmount; }
    /// 0..1; what is no number, such as 0 / 0, is 0.
    void SetFillAmount(float amount) { Change(_fillAmount, amount > 0 ? std::min(amount, 1.0f) : 0); }

    float ContentWidth() const override;
    float ContentHeight(float width) const override;

protected:
    void BuildMesh(CanvasMesh& mesh, const Surface& surface) override;

private:
    void AddBox(CanvasMesh& mesh, const Surface& surface) const;
    void AddSprite(CanvasMesh& mesh, const Surface& surface) const;
    Rect SpriteArea(const Surface& surface) const;
    void ApplyGradient(CanvasMesh& mesh, size_t firstVertex, const Rect& area) const;
    void ApplyFill(CanvasMesh& mesh, const Surface& surface) const;

    Ref<Sprite> _sprite;
    /// Whether a sprite without a border keeps its proportions inside the rectangle.
    bool _keepAspect = true;
    float _cornerRadius = 0;
    /// Leaves only a band of this thickness along the edge of the box, such as a ring; 0 for all of it.
    float _thickness = 0;
    ImageOutline _outline;
    std::optional<ImageShadow> _shadow;
    std::optional<ImageGradient> _gradient;
    ImageFill _fill = ImageFill::None;
    float _fillAmount = 1;
    /// Where a radial fill starts, in degrees clockwise from up.
    float _fillStart = 0;
};
}
