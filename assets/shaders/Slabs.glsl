// Square paving slabs, laid by their place in the world. Joints and shades fade before they could flicker.

uniform vec4 Color = vec4(1.0);
uniform float Side = 1.0; // metres

vec4 Shade()
{
    vec2 place = Position.xz / Side;
    vec2 pixel = fwidth(place);
    vec2 joint = 1.0 - smoothstep(vec2(0.012), 0.012 + pixel, 0.5 - abs(fract(place) - 0.5));
    float shade = fract(sin(dot(mod(floor(place), 64.0), vec2(12.99, 78.23))) * 437.5) - 0.5;
    float near = 1.0 - smoothstep(0.05, 0.35, max(pixel.x, pixel.y));
    vec3 base = Color.rgb * Tint.rgb * (1.0 + near * (0.06 * shade - 0.13 * max(joint.x, joint.y)));
    return vec4(ToColor(ToLight(base) * LightOn(Normal(), Sunshine())), 1.0);
}
