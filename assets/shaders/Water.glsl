// Open water: two sets of ripples drift across each other, and it mirrors more sky the flatter one looks over it.

uniform vec4 Color = vec4(1.0);

vec4 Shade()
{
    // Both cross their map a whole number of times before the clock starts over.
    float swell = texture(CloudMap, Position.xz * vec2(0.011, 0.023) + Eye.w / 150.0).a;
    float ripple = texture(CloudMap, Position.xz * vec2(0.06, 0.13) - Eye.w / 40.0).a;
    float wave = swell + ripple - 1.0;
    float flatness = clamp(1.0 + normalize(Position - Eye.xyz).y + 0.12 * wave, 0.0, 1.0);
    flatness *= flatness;
    flatness *= flatness;
    vec3 deep = ToColor(ToLight(Color.rgb * (1.0 + 0.22 * wave)) * LightOn(vec3(0.0, 1.0, 0.0), Sunshine()));
    vec3 color = mix(deep, mix(Zenith.rgb, Horizon.rgb, 0.45), 0.55 * flatness * flatness);
    return vec4(color + 0.2 * smoothstep(0.27, 0.36, wave), 1.0);
}
