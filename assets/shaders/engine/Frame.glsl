// Stands before every shader. "Light" is linear and adds up; colours are as a screen shows them.

struct Lamp
{
    vec4 Place; // w: 1 / range
    vec4 Axis;  // w: the cosine at the edge of the cone
    vec4 Light; // w: how fast it comes on inside that edge
};

layout(std140) uniform Frame
{
    mat4 WorldToClip;
    mat4 WorldToShadow;
    vec4 Eye; // w: seconds of game time
    vec4 EyeRight; // these two reach the edge of the picture at the distance 1
    vec4 EyeUp;
    vec4 EyeForward;
    vec4 ToSun;
    vec4 SunLight;
    vec4 SkyLight; // w: the number of lamps
    vec4 GroundLight;
    vec4 Zenith; // w: cloud cover
    vec4 Horizon;
    vec4 Fog;    // start, 1 / depth
    vec4 Shadow; // a texel as a share of the map, and in metres
    vec4 Sight;  // nothing may hide the camera's subject within w metres of the line from the eye to here
    Lamp Lamps[MAX_LAMPS];
};

// For what the engine sets itself, which is no property of a material.
#define GIVEN uniform
GIVEN sampler2DShadow ShadowMap;
GIVEN sampler2D CloudMap;

vec3 ToLight(vec3 color)
{
    return color * color;
}

// Bends what is brighter than the knee towards white instead of cutting it off.
vec3 ToColor(vec3 light)
{
    const float knee = 0.8;
    vec3 over = max(light - knee, 0.0);
    return sqrt(min(light, knee) + (1.0 - knee) * over / (over + 1.0 - knee));
}

vec3 SkyColor(vec3 direction)
{
    float low = 1.0 - clamp(direction.y, 0.0, 1.0);
    low *= low;
    return mix(Zenith.rgb, Horizon.rgb, low * low);
}
