// A matte surface: walls, ground, leaves, cloth.

uniform vec4 Color = vec4(1.0);
uniform vec3 Emission = vec3(0.0);
uniform sampler2D Pattern;
uniform vec4 Tiling = vec4(1.0, 1.0, 0.0, 0.0); // scale and offset of the pattern

vec4 Shade()
{
    vec4 base = Color * Tint * Sample(Pattern, Uv * Tiling.xy + Tiling.zw);
    return vec4(ToColor(ToLight(base.rgb) * LightOn(Normal(), Sunshine()) + ToLight(Emission)), base.a);
}
