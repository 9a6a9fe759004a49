// The ground of a square: slabs, in large fields that are parted by bands of another colour and that take turns in
// their shade. The fields are what makes a wide, empty place look laid out, and speed be seen on it.

uniform vec4 Color = vec4(1.0);
uniform vec4 OtherColor = vec4(1.0); // of every second field
uniform vec4 BandColor = vec4(1.0);
uniform float Side = 1.0; // metres: of a slab,
uniform float Field = 12.0; // of a field,
uniform float Band = 1.0; // and of a band
uniform float Stains = 0.1;

vec4 Shade()
{
    vec2 place = Position.xz / Side;
    vec2 pixel = fwidth(place);
    vec2 joint = 1.0 - smoothstep(vec2(0.012), 0.012 + pixel, 0.5 - abs(fract(place) - 0.5));
    float shade = fract(sin(dot(mod(floor(place), 64.0), vec2(12.99, 78.23))) * 437.5) - 0.5;
    float near = 1.0 - smoothstep(0.05, 0.35, max(pixel.x, pixel.y));

    // A band that is thinner than a pixel counts by its share, and so does a field.
    vec2 metres = pixel * Side + 1e-4;
    vec2 inField = (Position.xz - Band / 2.0) / Field;
    vec2 fromBand = (0.5 - abs(fract(inField) - 0.5)) * Field;
    vec2 band = clamp((Band / 2.0 - fromBand) / metres + 0.5, vec2(0.0), min(Band / metres, 1.0));
    vec2 turn = clamp((abs(fract(inField / 2.0 + 0.25) - 0.5) - 0.25) * 4.0 * Field / metres, -1.0, 1.0);
    vec3 base = mix(mix(Color.rgb, OtherColor.rgb, 0.5 + 0.5 * turn.x * turn.y), BandColor.rgb, max(band.x, band.y));

    float stain = texture(CloudMap, Position.xz * 0.021).a - 0.5;
    base *= 1.0 + Stains * stain + near * (0.08 * shade - 0.13 * max(joint.x, joint.y));
    return vec4(ToColor(ToLight(base) * LightOn(Normal(), Sunshine())), 1.0);
}
