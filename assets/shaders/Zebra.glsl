// The bars of a crosswalk. The texture counts metres: x across the road, y along it from the intersection.

uniform vec4 Color = vec4(0.93, 0.93, 0.9, 1.0);

const float Begin = 0.4;
const float End = 3.2;

vec4 Shade()
{
    vec2 pixel = max(fwidth(Uv), 1e-5);
    float bar = clamp((0.25 - abs(fract(Uv.x) - 0.5)) / pixel.x + 0.5, 0.0, 1.0);
    float cover = mix(bar, 0.5, min(pixel.x, 1.0)) * clamp(min(Uv.y - Begin, End - Uv.y) / pixel.y + 0.5, 0.0, 1.0);
    return vec4(ToColor(ToLight(Color.rgb) * LightOn(Normal(), Sunshine())), cover);
}
