// A whole house, tree or crane in one draw call. The alpha of a vertex's colour is its finish (Scenery/Finish.h), and
// the texture coordinates of a wall count its bays and storeys and name its windows (`WindowKind`).

// How much of a pixel lies within `reach` of the middle.
vec2 Within(vec2 off, vec2 reach, vec2 sharpness)
{
    return clamp((reach - off) * sharpness + 0.5, 0.0, 1.0);
}

float Luck(vec2 cell)
{
    float seed = fract(dot(cell, vec2(0.1031, 0.3137)));
    return fract(seed * (seed + 33.33) * 7.0);
}

// Bricks, ribs, tiles, boards or stones, laid by their place in the world. They fade before they could flicker.
float Patterned(int pattern, vec3 normal)
{
    const float TowerRadius = 3.2, StonesRoundTower = 18.0;
    bool isMasonry = pattern == 1 || pattern >= 5;
    vec2 perMetre = pattern == 1   ? vec2(4.0, 11.0)
                    : pattern == 2 ? vec2(2.0, 0.0)
                    : pattern == 3 ? vec2(2.4, 3.4)
                    : pattern == 4 ? vec2(0.0, 3.4)
                    : pattern == 5 ? vec2(1.1, 2.2)
                                   : vec2(StonesRoundTower / (6.2831853 * TowerRadius), 2.2);
    float along = pattern == 6
                      ? atan(normal.z, normal.x) * TowerRadius
                      : dot(Position.xz, vec2(-normal.z, normal.x)) * inversesqrt(max(1.0 - normal.y * normal.y, 0.01));
    vec2 place = vec2(along, Position.y) * perMetre;
    vec2 pixel = max(fwidth(place), 1e-4);
    place.x += 0.5 * floor(place.y) * sign(perMetre.x);
    vec2 fromJoint = 0.5 - abs(fract(place) - 0.5);
    float luck = Luck(floor(place)) - 0.5, relief;
    if (isMasonry)
    {
        vec2 joint = (pattern == 1 ? 0.007 : 0.012) * perMetre;
        vec2 share = clamp((joint - fromJoint) / pixel + 0.5, 0.0, 1.0) * min(2.0 * joint / pixel, 1.0);
        relief = 0.24 * luck - 0.22 * max(share.x, share.y);
    }
    else
    {
        vec2 wave = (0.25 - fromJoint) * sign(perMetre);
        relief = (pattern == 2 ? 0.5 : -0.14) * wave.x - 0.36 * wave.y + 0.1 * luck;
    }
    return 1.0 + relief * clamp(1.4 - 2.8 * max(pixel.x, pixel.y), 0.0, 1.0);
}

vec4 Shade()
{
    int finish = int(VertexColor.a * 255.0 + 0.5);
    int coat = finish >> 4, pattern = finish & 15;
    vec3 normal = Normal();
    vec3 hue = clamp(abs(fract(VisualTint.a + vec3(1.0, 0.667, 0.333)) * 6.0 - 3.0) - 1.0, 0.0, 1.0);
    vec3 accent = vec3(0.22, 0.25, 0.24) + hue * vec3(0.58, 0.35, 0.5);
    vec3 color = VertexColor.rgb * (coat == 14 ? VisualTint.rgb : coat == 13 ? accent : vec3(1.0));
    if (pattern >= 1 && pattern <= 6 && abs(normal.y) < 0.98)
        color *= Patterned(pattern, normal);

    float glass = coat == 12 ? 1.0 : 0.0;
    int kind = int(Uv.y / 64.0);
    if (kind > 0)
    {
        vec2 cell = fract(Uv) - vec2(0.5, 0.54), off = abs(cell), sharpness = 1.0 / max(fwidth(Uv), 1e-4);
        vec2 reach = kind <= 2 ? vec2(0.2, 0.24) : kind <= 4 ? vec2(0.35, 0.25) : vec2(0.6, kind == 5 ? 0.22 : 0.4);
        vec2 panes = kind <= 2 ? vec2(5.0, 0.0) : kind == 3 ? vec2(5.7, 6.0) : vec2(2.0, 0.0);
        vec2 framed = Within(off, reach + vec2(0.035, 0.03), sharpness), glazed = Within(off, reach, sharpness);
        vec2 fromBar = abs(fract(cell * panes + 0.5) - 0.5) / max(panes, 0.01);
        fromBar.y = kind <= 2 ? abs(cell.y - 0.08) : kind == 3 ? fromBar.y : 1.0;
        vec2 bars = Within(fromBar, vec2(0.012, 0.009), sharpness) * min(sharpness * 0.03, 1.0);

        float shutters = kind == 2 ? Within(off, vec2(0.42), sharpness).x * glazed.y : 0.0;
        vec3 frame = kind <= 2 ? vec3(0.97, 0.95, 0.9) : kind == 4 ? vec3(0.93) : vec3(0.33, 0.38, 0.43);
        color = mix(mix(color, accent, shutters), frame, framed.x * framed.y);

        // Some rooms are darker, some have drawn curtains, and the wall shades the top of each pane.
        float luck = Luck(floor(Uv) + VisualTint.rg * 40.0);
        vec3 pane = kind == 6 ? mix(vec3(0.3, 0.55, 0.7), accent, 0.18) * (0.92 + 0.2 * luck)
                              : luck > 0.86 ? vec3(0.72, 0.68, 0.58) : vec3(0.25, 0.37, 0.5) * (0.75 + 0.65 * luck);
        pane *= 1.0 - 0.35 * clamp((cell.y - reach.y) * 14.0 + 1.0, 0.0, 1.0);
        glass = glazed.x * glazed.y * (1.0 - max(bars.x, bars.y));
        color = mix(color, pane, glass);
    }
    else if (coat == 12)
    {
        // Slanting streaks tell glass from paint.
        float streak = abs(fract(dot(Position, vec3(0.37, 0.3, 0.31))) - 0.5);
        color *= 0.82 + 0.3 * smoothstep(0.2, 0.4, streak) * clamp(1.5 - distance(Position, Eye.xyz) / 60.0, 0.0, 1.0);
    }

    vec3 light = ToLight(color) * LightOn(normal, Sunshine());
    vec3 sight = normalize(Position - Eye.xyz);
    float grazing = 1.0 + dot(normal, sight);
    vec3 sky = mix(Horizon.rgb, Zenith.rgb, clamp(sight.y * 1.5 + 0.3, 0.0, 1.0));
    light += glass * (ToLight(sky) * (0.07 + 0.26 * grazing * grazing) - light * 0.2);
    return vec4(coat == 11 ? color : ToColor(light), 1.0);
}
