// Laid over a part to point it out: bright along its outline, faint inside.

uniform float _To_White = 0.0; // 1 covers the part in white

vec4 Shade()
{
    float rim = 1.0 - abs(dot(Normal(), normalize(Eye.xyz - Position)));
    return mix(vec4(Tint.rgb, 0.3 + 0.7 * rim * rim), vec4(1.0), _To_White);
}
