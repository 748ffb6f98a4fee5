// Stands in for shaders that are unknown or broken.
#vertex
layout(location = 0) in vec3 in_position;
uniform mat4 world_to_clip;
uniform vec2 pixels;
void main() { gl_Position = pixels.x > 0.0 ? vec4(in_position.xy * pixels - 1.0, 0.0, 1.0) : vec4(in_position, 1.0) * world_to_clip; }
#fragment
out vec4 color;
void main() { color = vec4(1.0, 0.0, 1.0, 1.0); }
