// What the sun sees: heights, stored so that they filter like soft shadows.
#include Camera
#vertex
#include Object
out float height;
void main()
{
    vec3 at = to_world(in_position);
    height = at.y - camera_flags.w;
    gl_Position = world_to_clip * vec4(at, 1.0);
}
#fragment
in float height;
out vec4 color;
void main() { color = vec4(exp(-120.0 * clamp(height, 0.0, 0.7))); }
