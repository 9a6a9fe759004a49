// The glow around a lamp, with a level streak of lens flare.

uniform float _AlphaValue = 1.0; // 1 is dark

vec4 Shade()
{
    vec2 off = Uv * 2.0 - 1.0;
    float halo = max(1.0 - length(off), 0.0);
    float streak = max(1.0 - abs(off.x), 0.0) * max(1.0 - abs(off.y) * 14.0, 0.0);
    float core = pow(halo, 9.0);
    return vec4(Tint.rgb + core * 0.6, min(halo * halo * halo + streak * streak * 0.55, 1.0) * (1.0 - _AlphaValue));
}
