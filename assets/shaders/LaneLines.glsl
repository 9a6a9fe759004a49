// The painted lines of one side of a road, on a strip as wide as its lanes. Across the strip the texture runs from 0
// at the road's middle to 1 at its edge, or from -1 to 0 on the left side; along it, by 1 in 60 m.

uniform float Lanes = 1.0;
uniform vec4 Color = vec4(0.93, 0.93, 0.9, 1.0);
uniform vec4 InnerColor = vec4(0.93, 0.93, 0.9, 1.0); // of the line next to the middle
uniform float InnerLeft = 1.0; // the share of that line that is painted: 1 is solid, 0 none
uniform float InnerRight = 1.0;

const float HalfLine = 0.02; // in lanes
const float Inset = 0.04;
const float DashesInTexture = 7.5;

// How much of a pixel a line covers; one that is thinner than the pixel fades instead of flickering.
float Cover(float distance, float halfWidth, float pixel)
{
    return clamp((min(distance + 0.5 * pixel, halfWidth) - max(distance - 0.5 * pixel, -halfWidth)) / pixel, 0.0, 1.0);
}

float Dashes(float share, float along, float pixel)
{
    return share >= 1.0 ? 1.0 : mix(Cover(abs(fract(along) - 0.5), 0.5 * share, pixel), share, min(pixel, 1.0));
}

vec4 Shade()
{
    vec2 scale = vec2(Lanes, DashesInTexture);
    vec2 pixel = max(fwidth(Uv) * scale, 1e-5);
    bool isLeft = Uv.x < 0.0;
    vec2 at = vec2(isLeft ? 1.0 + Uv.x : Uv.x, abs(Uv.y)) * scale;

    float inner = Cover(abs(at.x - Inset), HalfLine, pixel.x) * Dashes(isLeft ? InnerLeft : InnerRight, at.y, pixel.y);
    float edge = Cover(abs(Lanes - Inset - at.x), HalfLine, pixel.x);
    float border = round(at.x);
    float between = border > 0.5 && border < Lanes - 0.5 ? Cover(abs(at.x - border), HalfLine, pixel.x) : 0.0;
    float cover = max(inner, max(edge, between * Dashes(0.4, at.y, pixel.y)));
    if (cover < 0.01)
        discard;
    vec3 paint = inner >= cover ? InnerColor.rgb : Color.rgb;
    return vec4(ToColor(ToLight(paint) * LightOn(Normal(), Sunshine())), cover);
}
