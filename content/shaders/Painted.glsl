// Models whose colours are decided by marks: 0 own, 1 body paint, 2 second paint, 3 to 5 the scenery's base, accent and floor, 6 signs.
// _AlbedoColor replaces body paint and base where its alpha is above 0; DECALTYPE says how the paint answers light.
// The including shader names its sticker or pattern picture PICTURE.
#object _AlbedoColor 0 0 0 0
#object DECALTYPE 2
#include Camera
#vertex
#include Object
#include Finishes
uniform vec4 _tBase;
uniform vec4 _tAccent;
uniform vec4 _tFloor;
out vec3 at;
out vec3 normal;
out vec3 uv; // z = how much of the picture shows
out vec4 base; // w = baked ambient light
flat out vec4 surface;
void main()
{
    uint mark = in_extras.y;
    vec4 given = _AlbedoColor;
    vec3 paint = in_color.rgb;
    surface = finish_of(in_color.a);
    if (mark == 1u)
    {
        if (given.a > 0.0) paint = given.rgb;
        float kind = DECALTYPE.x;
        if (kind < 1.5) surface = vec4(0.95, 1.9, 0.0, 0.6);
        else if (kind > 2.5) surface = vec4(0.80, 1.3, 0.65, 0.0);
    }
    else if (mark == 3u) paint = given.a > 0.0 ? given.rgb : _tBase.rgb;
    else if (mark == 4u) paint = _tAccent.rgb;
    else if (mark == 5u) paint = _tFloor.rgb;
    base = vec4(to_linear(paint), float(in_extras.x) / 255.0);
    uv = vec3(in_uv, mark == 1u || mark == 2u || mark >= 5u ? 1.0 : 0.0);
    at = to_world(in_position);
    normal = normal_to_world(in_normal.xyz);
    gl_Position = world_to_clip * vec4(at, 1.0);
}
#fragment
#include Light
uniform sampler2D PICTURE;
in vec3 at;
in vec3 normal;
in vec3 uv;
in vec4 base;
flat in vec4 surface;
out vec4 color;
void main()
{
    vec4 picture = texture(PICTURE, uv.xy) * uv.z;
    color = vec4(finish(lit(at, normalize(normal), base.rgb * (1.0 - picture.a) + picture.rgb, base.a, surface)), 1.0);
}
