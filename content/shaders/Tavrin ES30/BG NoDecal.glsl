// A whole piece of track in one flat colour, for maps of speed and damage.
#object _AlbedoColor 1 1 1 1
#include Camera
#vertex
#include Object
out vec3 at;
out vec3 normal;
out vec4 own;
void main()
{
    at = to_world(in_position);
    normal = normal_to_world(in_normal.xyz);
    own = vec4(to_linear(mix(vec3(0.8), _AlbedoColor.rgb, 0.85)), float(in_extras.x) / 255.0);
    gl_Position = world_to_clip * vec4(at, 1.0);
}
#fragment
#include Light
in vec3 at;
in vec3 normal;
in vec4 own;
out vec4 color;
void main() { color = vec4(finish(lit(at, normalize(normal), own.rgb, own.a, vec4(0.5, 0.5, 0.0, 0.4))), 1.0); }
