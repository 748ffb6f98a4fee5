// Everything that hides the sky, in black.
#include Camera
#vertex
#include Object
void main() { gl_Position = world_to_clip * vec4(to_world(in_position), 1.0); }
#fragment
out vec4 color;
void main() { color = vec4(0.0, 0.0, 0.0, 1.0); }
