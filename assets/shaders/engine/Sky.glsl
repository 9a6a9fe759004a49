// One triangle over the whole picture, at the far plane.

#if VERTEX_STAGE

out vec3 Ray;

void main()
{
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    gl_Position = vec4(corner, 1.0, 1.0);
    Ray = EyeForward.xyz + EyeRight.xyz * corner.x + EyeUp.xyz * corner.y;
}

#else

in vec3 Ray;
out vec4 Result;

void main()
{
    vec3 direction = normalize(Ray);
    float aboveFog = smoothstep(0.02, 0.25, direction.y);
    vec3 color = SkyColor(direction);

    float off = 1.0 - dot(direction, ToSun.xyz);
    float glow = 0.3 / (1.0 + off * 40.0) + 1.0 - smoothstep(0.0003, 0.0007, off);
    color += SunLight.rgb * glow * aboveFog;

    // The clouds cross their map a whole number of times before the clock starts over.
    vec2 place = direction.xz / (max(direction.y, 0.0) + 0.22) * 0.32 + Eye.w / 1200.0;
    float thickness = texture(CloudMap, place).a - mix(0.75, 0.25, Zenith.w);
    vec3 bright = ToColor(SkyLight.rgb + SunLight.rgb * 1.2);
    vec3 cloud = mix(bright, Horizon.rgb, smoothstep(0.08, 0.35, thickness) * 0.8);
    Result = vec4(mix(color, cloud, smoothstep(0.0, 0.1, thickness) * aboveFog * 0.9), 1.0);
}

#endif
