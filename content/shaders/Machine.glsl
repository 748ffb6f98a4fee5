// Bodies, parts and things: each vertex names its own colour and finish. Mark 1 takes the colour given to a body, and a
// sticker lies over marks 1 and 2.
#object _AlbedoColor 1 1 1 1
#picture _tColor clear
#include Camera
#vertex
#include Object
#include Finishes
out vec3 at;
out vec3 normal;
out vec2 uv;
out vec4 own; // colour, baked ambient light
flat out vec4 surface;
flat out float covered;
void main()
{
    at = to_world(in_position);
    normal = normal_to_world(in_normal.xyz);
    uv = in_uv;
    vec4 paint = in_extras.y == 1u ? _AlbedoColor : in_color;
    own = vec4(to_linear(paint.rgb), float(in_extras.x) / 255.0);
    surface = finish_of(paint.a);
    covered = in_extras.y == 1u || in_extras.y == 2u ? 1.0 : 0.0;
    gl_Position = world_to_clip * vec4(at, 1.0);
}
#fragment
#include Light
uniform sampler2D _tColor;
in vec3 at;
in vec3 normal;
in vec2 uv;
in vec4 own;
flat in vec4 surface;
flat in float covered;
out vec4 color;
void main()
{
    vec4 sticker = texture(_tColor, uv) * covered;
    color = vec4(finish(lit(at, normalize(normal), own.rgb * (1.0 - sticker.a) + sticker.rgb, own.a, surface)), 1.0);
}
