// A surface that shows its own colour whatever the light: lamps, signs, marks.

uniform vec4 Color = vec4(1.0);
uniform sampler2D Pattern;
uniform vec4 Tiling = vec4(1.0, 1.0, 0.0, 0.0); // scale and offset of the pattern

vec4 Shade()
{
    return Color * Tint * Sample(Pattern, Uv * Tiling.xy + Tiling.zw);
}
