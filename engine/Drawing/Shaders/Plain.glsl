// Stands in for shaders that are unknown or broken.
#include Camera
#vertex
#include Object
uniform vec2 pixels; // set by the interface only
void main() { gl_Position = pixels.x > 0.0 ? vec4(in_position.xy * pixels - 1.0, 0.0, 1.0) : world_to_clip * vec4(to_world(in_position), 1.0); }
#fragment
out vec4 color;
void main() { color = vec4(1.0, 0.0, 1.0, 1.0); }
