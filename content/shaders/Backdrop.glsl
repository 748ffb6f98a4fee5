// The far surroundings, painted as they shall look.
#include Camera
#vertex
#include Object
out vec2 uv;
out vec3 tint;
void main()
{
    uv = in_uv;
    tint = in_color.rgb;
    gl_Position = world_to_clip * vec4(to_world(in_position), 1.0);
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec3 tint;
out vec4 color;
void main() { color = vec4(pow(texture(_MainTex, uv).rgb, vec3(1.0 / 2.2)) * tint, 1.0); }
