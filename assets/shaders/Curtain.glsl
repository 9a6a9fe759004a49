// A wall of light: unlit, strongest at its foot and gone at the top, where v is 1.

uniform vec4 Color = vec4(1.0);
uniform float Stripes = 0.0; // how strong the slanted bands are, which make a long wall readable

vec4 Shade()
{
    float band = step(0.5, fract((Position.x + Position.y + Position.z * 0.62) * 0.4));
    float cover = (1.0 - Uv.y) * (1.0 - Stripes * band);
    return Color * Tint * vec4(1.0, 1.0, 1.0, cover);
}
