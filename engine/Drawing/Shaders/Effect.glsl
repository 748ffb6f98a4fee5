// Lines, trails and particles. Colours come multiplied with their cover; no cover adds light.
#picture _MainTex spot
#include Camera
#vertex
layout(location = 0) in vec3 in_position;
layout(location = 2) in vec2 in_uv;
layout(location = 3) in vec4 in_color;
out vec2 uv;
out vec4 tint;
void main()
{
    uv = in_uv;
    tint = in_color;
    gl_Position = world_to_clip * vec4(in_position, 1.0);
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
out vec4 color;
void main() { color = texture(_MainTex, uv) * tint; }
