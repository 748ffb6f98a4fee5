// The surroundings of the draws' film: as painted, from a picture that each story gives.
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
uniform sampler2D _tAlbedo;
in vec2 uv;
in vec3 tint;
out vec4 color;
void main() { color = vec4(pow(texture(_tAlbedo, uv).rgb, vec3(1.0 / 2.2)) * tint, 1.0); }
