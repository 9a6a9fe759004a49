// Clear in the middle of the picture and tinted towards its corners, whatever the size of the sheet that carries it.

vec4 Shade()
{
    vec4 clip = WorldToClip * vec4(Position, 1.0);
    return vec4(Tint.rgb, Tint.a * smoothstep(0.5, 1.35, length(clip.xy / clip.w)));
}
