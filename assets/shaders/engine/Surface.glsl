// Stands before the shader of a surface, which writes `Shade` from what is offered here.

in vec3 Position; // in the world
in vec3 RawNormal;
in vec2 Uv;
in vec4 Tint; // of the vertex and the visual
in vec4 VertexColor; // the same two, apart
in vec4 VisualTint;
in vec3 ShadowPosition;
out vec4 Result;

vec3 Normal()
{
    return normalize(gl_FrontFacing ? RawNormal : -RawNormal);
}

// White where the material has no texture at all, at no cost.
#if TEXTURED
#define Sample(picture, uv) texture(picture, uv)
#else
#define Sample(picture, uv) vec4(1.0)
#endif

// 1 in full sun, 0 in full shadow.
float Sunshine()
{
#if SHADOWS
#if SOFT_SHADOWS
    vec3 a = vec3(0.9, 0.35, 0.0) * Shadow.x;
    vec3 b = vec3(-a.y, a.x, 0.0);
    float lit = 0.25 * (texture(ShadowMap, ShadowPosition + a) + texture(ShadowMap, ShadowPosition - a) +
                        texture(ShadowMap, ShadowPosition + b) + texture(ShadowMap, ShadowPosition - b));
#else
    float lit = texture(ShadowMap, ShadowPosition);
#endif
    vec3 off = abs(ShadowPosition * 2.0 - 1.0);
    return max(lit, clamp(max(length(off.xy), off.z) * 6.0 - 5.0, 0.0, 1.0)); // fades out towards the map's edge
#else
    return 1.0;
#endif
}

// All light that falls on a matte surface.
vec3 LightOn(vec3 normal, float sunshine)
{
    float facing = dot(normal, ToSun.xyz);
    // The sky is brighter on the sun's side, which keeps the faces of a shape apart in the shade.
    vec3 light = mix(GroundLight.rgb, SkyLight.rgb, normal.y * 0.5 + 0.5) * (1.0 + 0.18 * facing);
    light += SunLight.rgb * (max(facing, 0.0) * sunshine);
#if LAMPS
    for (int i = 0; i < int(SkyLight.w); ++i)
    {
        vec3 way = Lamps[i].Place.xyz - Position;
        float far = max(length(way), 0.001);
        float reach = max(1.0 - far * Lamps[i].Place.w, 0.0);
        float cone = clamp((dot(-way, Lamps[i].Axis.xyz) / far - Lamps[i].Axis.w) * Lamps[i].Light.w, 0.0, 1.0);
        light += Lamps[i].Light.rgb * (reach * reach * cone * max(dot(normal, way) / far, 0.0));
    }
#endif
    return light;
}

// The light that leaves a surface which mirrors the sky and the sun. Gloss and metal are 0..1.
vec3 GlossyLight(vec3 albedo, float gloss, float metal)
{
    vec3 normal = Normal();
    vec3 toEye = normalize(Eye.xyz - Position);
    vec3 mirrored = reflect(-toEye, normal);
    float sunshine = Sunshine();

    float blur = mix(0.7, 0.04, gloss);
    vec3 sky = mix(ToLight(SkyColor(mirrored)), SkyLight.rgb + SunLight.rgb * 0.4, 0.5);
    vec3 around = mix(GroundLight.rgb * 0.45, sky, smoothstep(-blur, blur, mirrored.y));
    float grazing = 1.0 - max(dot(normal, toEye), 0.0);
    grazing *= grazing;
    vec3 mirrors = mix(vec3(gloss * (0.06 + 0.45 * grazing * grazing)), albedo, metal);
    float glint = pow(max(dot(mirrored, ToSun.xyz), 0.0), mix(4.0, 70.0, gloss * gloss)) * gloss * sunshine;

    return albedo * LightOn(normal, sunshine) * (1.0 - 0.75 * metal) + around * mirrors + SunLight.rgb * glint;
}

// The colour as a screen shows it, before the fog.
vec4 Shade();

// Leaves a hole around the line of sight to the camera's subject, with an edge that thins out pixel by pixel. An upright
// wall beside that line has the subject before it and hides nothing, so it opens only where it touches the camera.
void OpenSight()
{
    vec3 way = Sight.xyz - Eye.xyz, here = Position - Eye.xyz, normal = Normal();
    vec3 subject = Sight.xyz + way * (Sight.w / max(length(way), 1e-4));
    // In metres before the wall. A walker on that line has sides too, which are nearer.
    float clearance = min(dot(subject - Position, normal), -dot(here, normal));
    bool isBeside = abs(normal.y) < 0.2 && clearance > 0.15;
    float along = clamp(dot(here, way) / max(dot(way, way), 1e-4), 0.0, 1.0);
    vec3 off = here - way * along;
    off.xz *= 1.5; // who rides is taller than wide
    float noise = fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584))));
    if (isBeside ? length(here) < Sight.w * (0.3 + 0.1 * noise) : length(off) < Sight.w * (0.7 + 0.3 * noise))
        discard;
}

void main()
{
#if !DEPTH_ONLY
#if OPENED
    OpenSight();
#endif
    vec4 color = Shade();
    vec3 sight = Position - Eye.xyz;
    float far = length(sight);
    float clear = 1.0 - clamp((far - Fog.x) * Fog.y, 0.0, 1.0);
    clear *= clear;
#if ADDITIVE
    Result = vec4(color.rgb, color.a * clear);
#else
    Result = vec4(mix(SkyColor(sight / far), color.rgb, clear), OPAQUE == 1 ? 1.0 : color.a);
#endif
#endif
}
