// Ground that is mottled by its place in the world, so that speed can be seen on it without any texture of its own.

uniform vec4 Color = vec4(1.0);
uniform float Patches = 0.2; // how strong the large and the small spots are
uniform float Grain = 0.2;

vec4 Shade()
{
    float patches = texture(CloudMap, Position.xz * 0.013).a - 0.5;
    float grain = texture(CloudMap, Position.xz * 0.37).a - 0.5;
    vec3 base = Color.rgb * Tint.rgb * (1.0 + Patches * patches + Grain * grain);
    return vec4(ToColor(ToLight(base) * LightOn(Normal(), Sunshine())), 1.0);
}
