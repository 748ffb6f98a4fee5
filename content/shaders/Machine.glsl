// Bodies, parts and things: each vertex names its own colour and finish. Mark 1 takes the colour given to a body, and a
// sticker lies over marks 1 and 2. Woven parts name their threads (a metre, sharpness and strength of the shine) and their colour.
#object _AlbedoColor 1 1 1 1
#object _DiffractionPrm 0 0 0 0
#object _SubSurfacePrm 0 0 0 0
#given _DiffractionPrm WOVEN
#given _tColor STICKER
#picture _tColor clear
#include Camera
#vertex
#include Light/Corner
#include Finishes
out vec2 uv;
out vec4 own; // colour, baked ambient light
flat out vec4 surface;
flat out float covered;
#ifdef WOVEN
out vec4 weave; // place on the cloth in threads, and the shine of those along and across
flat out vec3 thread_color;
#endif
void main()
{
    vec3 at = to_world(in_position);
    place(at, normal_to_world(in_normal.xyz));
    uv = in_uv;
    vec4 paint = in_extras.y == 1u ? _AlbedoColor : in_color;
    own = vec4(to_linear(paint.rgb), float(in_extras.x) / 255.0);
    surface = finish_of(paint.a);
    covered = in_extras.y == 1u || in_extras.y == 2u ? 1.0 : 0.0;
#ifdef WOVEN
    weave = vec4(0.0);
    thread_color = _SubSurfacePrm.rgb;
    if (_DiffractionPrm.x > 0.0)
    {
        // A thread shines where it lies across the way between eye and light.
        vec3 half_way = normalize(normalize(eye.xyz - at) + sun_direction.xyz);
        vec2 along = vec2(dot(half_way, normal_to_world(vec3(1.0, 0.0, 0.0))), dot(half_way, normal_to_world(vec3(0.0, 0.0, 1.0))));
        weave = vec4(in_position.xz * _DiffractionPrm.x, pow(1.0 - along * along, _DiffractionPrm.yy) * _DiffractionPrm.z);
    }
#endif
}
#fragment
// In the shade of a gate or a bridge its colours still stand out from the track.
#define LEAST_SUN 0.4
#include Light
uniform sampler2D _tColor;
in vec2 uv;
in vec4 own;
flat in vec4 surface;
flat in float covered;
#ifdef WOVEN
in vec4 weave;
flat in vec3 thread_color;
#endif
out vec4 color;
void main()
{
    vec3 base = own.rgb;
#ifdef WOVEN
    // Two over, two under; from far away threads melt into one shine.
    vec2 place = floor(weave.xy), fine = fwidth(weave.xy);
    float thread = mod(place.x + place.y, 4.0) < 2.0 ? weave.z : weave.w,
        shine = mix(0.5 * (weave.z + weave.w), thread, clamp(1.5 - 2.0 * max(fine.x, fine.y), 0.0, 1.0));
    base += thread_color * shine;
#endif
#ifdef STICKER
    vec4 sticker = texture(_tColor, uv) * covered;
    base = base * (1.0 - sticker.a) + sticker.rgb;
#endif
    color = vec4(finish(lit(base, own.a, surface)), 1.0);
}
