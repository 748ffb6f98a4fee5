// Track takes the scenery's colours: marks 3 and 7 base, 4 accent, 5 floor. A piece with a colour of its own (alpha above 0) uses
// it as base. The pattern picture lies over floors, signs and undersides (5, 6, 7); without a scenery the toy shop's colours and pattern
// stand in. Along the track v is 0 where two pieces meet.
#object _AlbedoColor 0 0 0 0
#picture _tPattern Race/Common/Textures/track_pattern
#include Camera
#vertex
#include Light/Corner
#include Finishes
uniform vec4 _SceneryBase;
uniform vec4 _SceneryAccent;
uniform vec4 _SceneryFloor;
out vec2 uv;
out vec4 own; // colour, baked ambient light
flat out vec4 surface;
flat out float covered;
void main()
{
    place(to_world(in_position), normal_to_world(in_normal.xyz));
    uv = in_uv;
    uint mark = in_extras.y;
    bool placed = _SceneryBase.a > 0.0;
    vec3 paint = in_color.rgb;
    if (mark == 3u || mark == 7u) paint = _AlbedoColor.a > 0.0 ? _AlbedoColor.rgb : placed ? _SceneryBase.rgb : vec3(0.059, 0.561, 0.796);
    else if (mark == 4u) paint = placed ? _SceneryAccent.rgb : vec3(1.0, 0.416, 0.165);
    else if (mark == 5u) paint = placed ? _SceneryFloor.rgb : vec3(0.549, 0.580, 0.627);
    own = vec4(to_linear(paint), float(in_extras.x) / 255.0);
    surface = finish_of(in_color.a);
    covered = mark >= 5u ? 1.0 : 0.0;
}
#fragment
#include Light
uniform sampler2D _tPattern;
in vec2 uv;
in vec4 own;
flat in vec4 surface;
flat in float covered;
out vec4 color;
// A dark line 2.6 mm wide. Thinner than a pixel it grows paler instead, or it would break into dots.
float joint()
{
    const float half_width = 0.0113;
    float reach = max(half_width, 1.2 * fwidth(uv.y));
    return uv.x > 0.0 ? max(1.0 - abs(uv.y) / reach, 0.0) * sqrt(half_width / reach) : 0.0;
}
void main()
{
    vec4 pattern = texture(_tPattern, uv) * covered;
    color = vec4(finish(lit(own.rgb * (1.0 - pattern.a) + pattern.rgb, own.a * (1.0 - 0.8 * joint()), surface)), 1.0);
}
