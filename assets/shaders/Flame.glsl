// A jet of fire on a ball that is drawn out along its way: white hot where it is thick, and flickering.

vec4 Shade()
{
    float depth = abs(dot(normalize(RawNormal), normalize(Eye.xyz - Position)));
    float flicker = 0.85 + 0.15 * sin(Eye.w * 70.0 + Uv.y * 25.0);
    return vec4(mix(Tint.rgb, vec3(1.0, 0.97, 0.85), pow(depth, 6.0) * 0.85), smoothstep(0.0, 0.5, depth) * flicker);
}
