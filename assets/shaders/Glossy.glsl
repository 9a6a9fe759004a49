// A surface that mirrors the sky and the sun: paint, glass, metal.

uniform vec4 Color = vec4(1.0);
uniform vec3 Emission = vec3(0.0);
uniform float Gloss = 0.8; // 0 is dull, 1 polished
uniform float Metal = 0.0; // 1 mirrors everything, in its own colour
uniform sampler2D Pattern;
uniform vec4 Tiling = vec4(1.0, 1.0, 0.0, 0.0); // scale and offset of the pattern

vec4 Shade()
{
    vec4 base = Color * Tint * Sample(Pattern, Uv * Tiling.xy + Tiling.zw);
    return vec4(ToColor(GlossyLight(ToLight(base.rgb), Gloss, Metal) + ToLight(Emission)), base.a);
}
