// Unlit, and fading towards the edges: puffs, sparks, streaks, the dark spot under a vehicle.

uniform vec4 Color = vec4(1.0);
uniform vec2 Fade = vec2(1.0); // whether it fades along u, and along v

vec4 Shade()
{
    vec2 off = (Uv * 2.0 - 1.0) * Fade;
    float cover = max(1.0 - dot(off, off), 0.0);
    return Color * Tint * vec4(1.0, 1.0, 1.0, cover * cover);
}
