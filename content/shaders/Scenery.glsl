// Things beside the track: their own colours, no picture.
#include Camera
#vertex
#include Object
#include Finishes
out vec3 at;
out vec3 normal;
out vec4 base;
flat out vec4 surface;
void main()
{
    base = vec4(to_linear(in_color.rgb), float(in_extras.x) / 255.0);
    surface = finish_of(in_color.a);
    at = to_world(in_position);
    normal = normal_to_world(in_normal.xyz);
    gl_Position = world_to_clip * vec4(at, 1.0);
}
#fragment
#include Light
in vec3 at;
in vec3 normal;
in vec4 base;
flat in vec4 surface;
out vec4 color;
void main() { color = vec4(finish(lit(at, normalize(normal), base.rgb, base.a, surface)), 1.0); }
