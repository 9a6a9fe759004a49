// A row of unlit triangles that point up, one to each whole u, and nothing outside v from 0 to 1.

uniform vec4 Color = vec4(1.0);
uniform vec4 Tiling = vec4(1.0, 1.0, 0.0, 0.0); // scale and offset of the pattern

vec4 Shade()
{
    vec2 uv = Uv * Tiling.xy + Tiling.zw;
    float cover = step(0.0, uv.y) * step(abs(fract(uv.x) * 2.0 - 1.0), 1.0 - uv.y);
    return Color * Tint * vec4(1.0, 1.0, 1.0, cover);
}
