// What a `Skyline` shows: behind all that is really there, and paler the farther and the lower it is.

uniform float Clearness = 0.42; // how much of its own colour a near summit keeps

const float Shrinking = 0.005;
const float Farthest = 8000.0;

vec4 Shade()
{
    vec3 sight = (Position - Eye.xyz) / Shrinking;
    float far = length(sight);
    gl_FragDepth = 1.0 - 2e-5 * (1.0 - far / Farthest);

    // Its foot stands in the same haze that swallows the city, so that nothing is seen to come out of it.
    float clear = Clearness * (1.0 - far / Farthest) * smoothstep(-0.012, 0.085, sight.y / far);
    // It fades to the horizon's colour: the sky behind a summit is darker, and would make it darker than nearer hills.
    vec3 lit = ToColor(ToLight(Tint.rgb) * LightOn(Normal(), 1.0));
    return vec4(mix(Horizon.rgb, lit, clear), 1.0);
}
