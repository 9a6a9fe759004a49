// A whole bike or rider in one draw call. The alpha of a vertex's colour says how its surface is finished:
// ff plastic or rubber, e0 lacquer, c0 metal, a0 a lit lamp, 80, 60 and 40 the front, middle and rear paint, 20 cloth,
// 00 a rider's jacket.

uniform vec4 _Constant = vec4(1.0);
uniform vec4 _front_part = vec4(1.0);
uniform vec4 _middle_part = vec4(1.0);
uniform vec4 _rear_part = vec4(1.0);
uniform vec4 _jacket = vec4(1.0);

vec4 Shade()
{
    int finish = int(Tint.a * 8.0 + 0.5);
    vec3 paint = finish == 4 ? _front_part.rgb : finish == 3 ? _middle_part.rgb : finish == 2 ? _rear_part.rgb
               : finish == 0 ? _jacket.rgb : vec3(1.0);
    vec3 color = Tint.rgb * paint * _Constant.rgb;
    float gloss = finish == 1 ? 0.12 : finish == 8 || finish == 0 ? 0.3 : finish == 6 ? 0.8 : 0.9;
    vec3 lit = ToColor(GlossyLight(ToLight(color), gloss, finish == 6 ? 0.8 : 0.0));
    return vec4(finish == 5 ? color : lit, 1.0);
}
