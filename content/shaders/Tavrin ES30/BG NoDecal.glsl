// A track piece in one flat tint, for speed maps. _AlbedoColor's alpha mixes it with white plastic.
#object _AlbedoColor 1 1 1 0.4
#include Camera
#vertex
#include Object
out vec3 at;
out vec3 normal;
out vec4 base;
void main()
{
    vec4 tint = _AlbedoColor;
    base = vec4(to_linear(mix(vec3(1.0), tint.rgb, 0.5 + 0.5 * tint.a)), float(in_extras.x) / 255.0);
    at = to_world(in_position);
    normal = normal_to_world(in_normal.xyz);
    gl_Position = world_to_clip * vec4(at, 1.0);
}
#fragment
#include Light
in vec3 at;
in vec3 normal;
in vec4 base;
out vec4 color;
void main() { color = vec4(finish(lit(at, normalize(normal), base.rgb, base.a, vec4(0.55, 0.55, 0.0, 0.3))), 1.0); }
