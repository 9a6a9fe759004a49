// A wall that stops a bike: striped like a road block at its foot, and a thin veil above, which is seen over the roofs.

uniform vec4 Color = vec4(0.86, 0.11, 0.09, 1.0);
uniform vec4 OtherColor = vec4(0.97, 0.97, 0.95, 1.0);
uniform float Stripe = 2.0; // metres

vec4 Shade()
{
    float along = (Position.x + Position.z + Position.y) / (2.0 * Stripe);
    float isOther = step(0.5, fract(along));
    float cover = mix(0.94, 0.14 * (1.0 - Uv.y), smoothstep(0.22, 0.3, Uv.y));
    return vec4(mix(Color, OtherColor, isOther).rgb, cover) * Tint;
}
