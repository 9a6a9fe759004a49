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
    vec3 albedo = ToLight(base.rgb);
    vec3 normal = Normal();
    vec3 toEye = normalize(Eye.xyz - Position);
    vec3 mirrored = reflect(-toEye, normal);
    float sunshine = Sunshine();

    float blur = mix(0.7, 0.04, Gloss);
    vec3 sky = mix(ToLight(SkyColor(mirrored)), SkyLight.rgb + SunLight.rgb * 0.4, 0.5);
    vec3 around = mix(GroundLight.rgb * 0.45, sky, smoothstep(-blur, blur, mirrored.y));
    float grazing = 1.0 - max(dot(normal, toEye), 0.0);
    grazing *= grazing;
    vec3 mirrors = mix(vec3(Gloss * (0.06 + 0.45 * grazing * grazing)), albedo, Metal);
    float glint = pow(max(dot(mirrored, ToSun.xyz), 0.0), mix(4.0, 70.0, Gloss * Gloss)) * Gloss * sunshine;

    vec3 light = albedo * LightOn(normal, sunshine) * (1.0 - 0.75 * Metal) + around * mirrors + SunLight.rgb * glint;
    return vec4(ToColor(light + ToLight(Emission)), base.a);
}
