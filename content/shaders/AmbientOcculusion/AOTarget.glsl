// The plane that receives the light, in white.
#include Camera
#vertex
#include Object
void main()
{
    gl_Position = world_to_clip * vec4(to_world(in_position), 1.0);
    gl_Position.z -= 0.0004 * gl_Position.w; // a little nearer than itself
}
#fragment
out vec4 color;
void main() { color = vec4(1.0); }
